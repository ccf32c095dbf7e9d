// ./tool falls [COUNT]: riders fall up to 4 m behind walls of 0.2 to 20 m, up and down, on COUNT tracks (1000
// if nothing else is said), or ride into them, and are put back as in a race. Prints who does not stand free
// there, who does not get on when he holds the throttle and does nothing else, and who falls before the wall
// again and again. Fails when there is anybody to print.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "game/editor/TrackClip.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/PlayerRide.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "tools/Tool.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace Engine;
using LevelEditor::TrackClip;

namespace {

// In metres; its upper edge, or the foot of one that leads down, is at `end`.
struct Wall {
    float height, width, end;
};

Wall AddWall(TrackPoints& points, Random& random) {
    const float height = 0.2f * std::pow(100.0f, random.Float()) * (random.Int(0, 2) ? 1.0f : -1.0f);
    const float width = random.Int(0, 2) ? 0.01f : random.Float(0.01f, 0.4f);
    const auto foot = TrackClip::EnsureTrackPointAt(points, random.Float(60, 140));
    const Vector3 way(width, height, 0);
    const auto top = std::make_shared<TrackPoint>(*foot);
    top->position += way;
    top->controlLocalLeft = foot->controlLocalRight = {0, 0, 0};
    const auto behind = std::ranges::find(points, foot) + 1;
    std::for_each(behind, points.end(), [&](const auto& point) { point->position += way; });
    points.insert(behind, top);
    return {height, width, top->position.x};
}

float PlaceOf(const PlayerPhysics& rider) {
    return PhysicsScale::ToMetres(rider.bike->centerOfMass).x;
}

void Step(PlayerPhysics& rider, bool hasThrottle) {
    rider.HandleInput({.throttle = hasThrottle});
    rider.UpdatePhysics(Clock::fixedStep);
    rider.UpdateMaterial();
}

// He neither falls nor is pushed away in the first second.
bool StandsFree(PlayerPhysics& rider) {
    constexpr float fastest = 6;  // metres per second; some roll down a slope
    for (int step = 0; step < 60; ++step) {
        const float before = PlaceOf(rider);
        Step(rider, false);
        const float way = std::abs(PlaceOf(rider) - before);
        if (rider.bike->isCrashing || way > fastest * Clock::fixedStepFloat) return false;
    }
    return true;
}

bool GetsOn(PlayerPhysics& rider, const Level& level, float to) {
    constexpr double longest = 20;  // seconds
    PlayerRide::Falls falls;
    for (double time = 0; time < longest && PlaceOf(rider) < to; time += Clock::fixedStep) {
        if (rider.bike->isCrashing) falls.PutBack(rider, level);
        Step(rider, true);
    }
    return PlaceOf(rider) >= to;
}

// Whoever stands there without falling can do something about it himself.
bool KeepsFallingBefore(PlayerPhysics& rider, const Level& level, float place) {
    constexpr double longest = 10;  // seconds
    constexpr int mostFalls = 10;
    PlayerRide::Falls falls;
    for (int i = 0; i < mostFalls; ++i) {
        for (double time = 0; time < longest && !rider.bike->isCrashing; time += Clock::fixedStep)
            Step(rider, true);
        if (!rider.bike->isCrashing || PhysicsScale::ToMetres(rider.bike->crashPosition).x > place)
            return false;
        falls.PutBack(rider, level);
    }
    return true;
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 0, 1);
    Log::SetQuiet(true);
    const int count = argumentCount > 1 ? NumberOf<int>(arguments[1]) : 1000;
    int held = 0;
    for (int i = 0; i < count; ++i) {
        const Application application;
        Random random(static_cast<uint64_t>(i));
        LevelData data;
        data.trackData = TrackGenerator(random.Int(0, 1 << 30))
                             .Generate({.length = 200, .laps = 1, .difficulty = random.Float()});
        const Wall wall = AddWall(data.trackData.points, random);
        auto& level = SceneObject::Create("Level").Add<Level>();
        level.SetLevelData(data);

        PlayerPhysics& rider =
            *Resources::Load<Template>("Player/PlayerPhysics")->Instantiate().Find<PlayerPhysics>();
        rider.Init(level, false);
        const double bike = random.Double();
        rider.SetBikePartAttributes({bike, bike, bike, bike, bike});
        const float behind = random.Float(0, 4);
        const float fall = level.levelData().startLinePosition() + wall.end + behind;
        PlayerRide::PutBack(rider, level, fall);
        const bool isFree = StandsFree(rider);
        PlayerRide::PutBack(rider, level, fall);
        const bool getsOn = isFree && GetsOn(rider, level, fall + 10);
        const float end = fall - behind;
        PlayerRide::PutBack(rider, level, end - random.Float(4, 20));
        if (getsOn && !KeepsFallingBefore(rider, level, end)) continue;
        ++held;
        std::printf("track %d, %.1f m behind a wall of %.2f m: %s\n", i, static_cast<double>(behind),
                    static_cast<double>(wall.height),
                    !isFree   ? "does not stand free"
                    : !getsOn ? "does not get on"
                              : "keeps falling before it");
        std::fflush(stdout);
    }
    std::printf("%d falls, %d riders held\n", count, held);
    return held > 0;
}
