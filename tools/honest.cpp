// ./tool honest SECONDS [FIRST]: riders who steer well, badly or not at all try wild tracks: with walls,
// cliffs, deep whoops and whatever else the editor's tools can make of a track. All that they ride has to
// pass the RunRules; prints those runs that do not. Tracks are numbered, and each is always the same; FIRST
// begins with another one than 1. The first three hundred are those of the career, again and again as they
// are.

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/FormatError.h"
#include "game/editor/TrackClip.h"
#include "game/levels/Level.h"
#include "game/levels/LevelData.h"
#include "game/levels/RunRules.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DriverRace.h"
#include "game/race/GameMode.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"
#include "server/GameData.h"
#include "tools/Tool.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <optional>

using namespace Engine;
using LevelEditor::TrackClip;

namespace {

constexpr int ridesOnTrack = 8;
constexpr float longestRide = 90;  // seconds

// What somebody does to a stretch of a track, never with care.
void Edit(TrackData& track, Random& random) {
    // The stretch is 0.2 to 40 m long but ends with the lap at the latest, so close to the finish
    // it can be shorter.
    const float left = random.Float(0, track.lapLength());
    const float right = std::min(left + random.Float(0.2f, 40), track.lapLength());
    const auto addPoints = [&](float step) {
        for (float x = left; x <= right; x += step) TrackClip::EnsureTrackPointAt(track.points, x);
    };
    // Takes the points from left to right, both included, whether addPoints made them or they
    // stood there before. A change must not insert points, as the loop runs over the same list.
    const auto forEachPoint = [&](const auto& change) {
        for (const auto& point : track.points)
            if (point->position.x >= left && point->position.x <= right) change(*point);
    };
    switch (random.Int(0, 6)) {
        case 0: {  // whoops, up to the deepest ones
            // The height counts from the middle of the wave: a period of 10 m allows up to 2.05 m,
            // which is 4.1 m from trough to crest.
            const float period = random.Float(0.5f, 15), height = random.Float(0, period / 5 + 0.05f);
            // Four points to a wave fall on its start, crest, middle and trough; the handles have
            // to shape the curve between them.
            addPoints(period / 4);
            forEachPoint([&](TrackPoint& point) {
                const float angle = (point.position.x - left) / period * 2 * std::numbers::pi_v<float>;
                // The derivative of the sine by x. With a height of 1 m and a period of 10 m it is
                // 0.63 where a wave starts and 0 on its crest. Handles are relative to their
                // point, so each needs only this slope times its own x, on top of the slope it
                // had.
                const float slope = height * std::cos(angle) * 2 * std::numbers::pi_v<float> / period;
                point.position.y += height * std::sin(angle);
                point.controlLocalLeft.y += point.controlLocalLeft.x * slope;
                point.controlLocalRight.y += point.controlLocalRight.x * slope;
            });
            break;
        }
        case 1:  // a block or a pit with upright walls
        case 2: {
            const float height = random.Float(-1, 1) * (random.Int(0, 3) ? 3.0f : 30.0f);
            // These two stand outside the stretch and keep their height, which leaves 0.2 m for
            // each wall. They are made before the points between them move; later they would be
            // put on ground that is already changed.
            TrackClip::EnsureTrackPointAt(track.points, left - 0.2f);
            TrackClip::EnsureTrackPointAt(track.points, right + 0.2f);
            addPoints(right - left);
            forEachPoint([&](TrackPoint& point) { point.position.y += height; });
            break;
        }
        case 3:  // drawn by a trembling hand
            addPoints(random.Float(0.2f, 5));
            forEachPoint([&](TrackPoint& point) {
                point.position.y += random.Float(-1, 1);
                // Only the left handle moves against its point, so the line can bend sharply
                // there.
                point.controlLocalLeft.y += random.Float(-1, 1);
            });
            break;
        case 4: {  // a hill or a hollow with an edge
            const float height = random.Float(-10, 10);
            // One point moves and its neighbours stay, so the slopes reach as far as the next
            // point on either side.
            TrackClip::EnsureTrackPointAt(track.points, (left + right) / 2)->position.y += height;
            break;
        }
        default:
            // No points are added here: a stretch without one stays as it is.
            forEachPoint(
                [&](TrackPoint& point) { point.material = static_cast<TrackMaterial>(random.Int(0, 3)); });
    }
}

LevelData ReadCareerTrack(int index) {
    return BackEnd::GameData::ReadLevel(BackEnd::GameData::Levels()[static_cast<size_t>(index)]);
}

// What is drawn from random decides the track, so another count or order of draws, here or in
// Edit, makes other tracks of the same numbers.
LevelData MakeTrack(int number, Random& random) {
    constexpr int rounds = 4;
    const auto careerTracks = static_cast<int>(BackEnd::GameData::Levels().size());
    // Returns before anything is drawn. With 75 career tracks the numbers 1 to 300 would end here:
    // 1 gives index 1, and 75 gives index 0. A track that comes again still meets other riders,
    // because their seeds come from a Random that began with another number.
    if (number <= rounds * careerTracks) return ReadCareerTrack(number % careerTracks);
    LevelData level;
    if (random.Int(0, 4) == 0) {
        level = ReadCareerTrack(random.Int(0, careerTracks));
    } else {
        level.trackData = TrackGenerator(static_cast<uint64_t>(random.Int(0, 1 << 30)))
                              .Generate({.length = random.Float(30, 500),
                                         .laps = random.Int(1, 4),
                                         .difficulty = random.Float(0, 1),
                                         .looseGround = random.Float(0, 1)});
    }
    // Each edit works on what the earlier ones left, so they can pile up on one stretch.
    for (int edits = random.Int(0, 8); edits > 0; --edits) Edit(level.trackData, random);
    return level;
}

// Leans such that the bike fits the ground ahead, or presses any key. Some fall again and again.
class Rider : public PlayerAI {
public:
    void Begin(uint64_t seed) {
        random = Random(seed);
        sense = random.Float();
        care = random.Float();
        isClumsy = random.Int(0, 2) == 0;
    }

    PhysicsInput HandleInput() override {
        if (!player->isStartGateOpen()) return {};
        constexpr int stepsBetweenFalls = 400;
        // Not before he has moved forward. At 60 steps a second, one chance in 400 is a fall in
        // nearly 7 seconds.
        if (isClumsy && player->distanceTraveled() > 0 && random.Int(0, stepsBetweenFalls) == 0)
            player->physics->bike->Crash();
        // Counts down before it compares, so the first call with an open gate decides at once.
        // After a 3, two more calls repeat the held input and the third decides anew.
        if (--stepsToChange > 0) return held;
        stepsToChange = random.Int(2, 40);
        // With a care of 1 he lets go of the throttle in half of his decisions, with 0 hardly
        // ever.
        held = {.throttle = random.Float() > care / 2, .brake = random.Int(0, 10) == 0};
        const int key = random.Int(0, 3);
        held.leanLeft = key == 1;
        held.leanRight = key == 2;
        // A rider with a sense of 0.8 looks at the ground in about 80 of 100 decisions; in the
        // others the random key stays.
        if (random.Float() > sense) return held;
        const PlayerPhysics& physics = *player->physics;
        const Vector2 place = PhysicsScale::ToMetres(physics.bike->centerOfMass);
        const Vector3 slope = player->level->levelData().trackData.GetTangent(place.x + 5);
        const float angle = std::atan2(slope.y, slope.x) * 57.3f;
        // The remainder turns the shorter way round: for ground at 10 degrees and a frame at 350
        // the difference is 20, not -340. Within 10 degrees he presses neither key.
        const float turn = std::remainder(angle - physics.frameAngle(), 360.0f);
        held.leanLeft = turn > 10;
        held.leanRight = turn < -10;
        // Steering needs a fresh look soon, or he would lean on past the angle he wants.
        stepsToChange = 3;
        return held;
    }

private:
    Random random;
    float sense = 0, care = 0;
    bool isClumsy = false;
    PhysicsInput held;
    int stepsToChange = 0;
};

// All of them in one race of the game.
std::vector<DriverRace::Run> Ride(const LevelData& level, Random& random) {
    std::vector<DriverRace::Entry> entries;
    for (int i = 0; i < ridesOnTrack; ++i) {
        // Drawn here and captured by value: the entry is a function that gets its race later, when
        // these variables are gone.
        const auto seed = static_cast<uint64_t>(random.Int(0, 1 << 30));
        const double bike = random.Double();
        entries.emplace_back([seed, bike](GameMode& race) -> Player& {
            Player& player = race.AddAI<Rider>();
            static_cast<Rider&>(*player.playerAI).Begin(seed);
            player.physics->SetBikePartAttributes({bike, bike, bike, bike, bike});
            return player;
        });
    }
    return DriverRace::Race(level, entries, longestRide);
}

}  // namespace

int Run(int argumentCount, char** arguments) {
    RequireArguments(argumentCount, 1, 2);
    Log::SetQuiet(true);
    // Looked at only between tracks, so the last one is ridden to its end even when the time is
    // over.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(NumberOf<int>(arguments[1]));
    const int first = argumentCount > 2 ? NumberOf<int>(arguments[2]) : 1;
    int number = first, runs = 0, finished = 0, refused = 0;
    for (; std::chrono::steady_clock::now() < end; ++number) {
        const Application application;
        Random random(static_cast<uint64_t>(number));
        const LevelData level = MakeTrack(number, random);
        // Optional because the rules are made inside the try but needed after it.
        std::optional<RunRules> rules;
        try {
            rules.emplace(level);
        } catch (const FormatError&) {
            continue;  // nobody can publish it
        }
        for (const auto& [run, crashes] : Ride(level, random)) {
            ++runs;
            finished += run.header.didFinish;
            try {
                // The run is serialized and read again, so the rules judge what a stored run would
                // hold, not the one in memory.
                rules->RequireRidden(Replay(run.Serialize(), 0));
            } catch (const FormatError& error) {
                ++refused;
                std::printf("track %d: %s after %.1f s%s\n", number, error.what(),
                            static_cast<double>(run.recordingLength()),
                            run.header.didFinish ? ", to the finish" : "");
                std::fflush(stdout);
            }
        }
    }
    // Tracks that the rules turned down count here too, as `continue` still raises the number.
    // Refused runs do not change the exit status.
    std::printf("%d tracks, %d runs, %d of them to the finish, %d refused\n", number - first, runs, finished,
                refused);
    return 0;
}
