/*
 * Tries out a track with a single simulated rider, outside of any race. Find walks from the start
 * to the finish line and has GetsOn test each new respawn place; GetsOn steps the physics itself
 * until the rider has passed his target or 20 simulated seconds are over. The same rider serves
 * for all trials, so each begins by putting him back.
 */
#include "game/race/DeadEnds.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "game/levels/Level.h"
#include "game/race/PlayerRide.h"
#include "game/simulation/Bike.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

using Engine::Clock;

namespace {

float PlaceOf(const PlayerPhysics& rider) {
    return PhysicsScale::ToMetres(rider.bike->centerOfMass).x;
}

// Whether he comes from one place to another after a fall, however often he falls on the way.
bool GetsOn(PlayerPhysics& rider, const Level& level, float from, float to) {
    constexpr double longest = 20;  // seconds
    PlayerRide::PutBack(rider, level, from);
    for (double time = 0; time < longest; time += Clock::fixedStep) {
        // A fall does not end the trial: he goes on from where he crashed, and the time keeps
        // running.
        if (rider.bike->isCrashing)
            PlayerRide::PutBack(rider, level, PhysicsScale::ToMetres(rider.bike->crashPosition).x);
        rider.HandleInput({.throttle = true});
        rider.UpdatePhysics(Clock::fixedStep);
        rider.UpdateMaterial();
        if (PlaceOf(rider) > to) return true;
    }
    return false;
}

}  // namespace

std::vector<float> DeadEnds::Find(const Level& level, double bike, float spacing) {
    Engine::SceneObject& made =
        Engine::Resources::Load<Engine::Template>("Player/PlayerPhysics")->Instantiate();
    PlayerPhysics& rider = *made.Find<PlayerPhysics>();
    rider.Init(level, false);
    rider.SetBikePartAttributes({bike, bike, bike, bike, bike});

    const float start = level.levelData().startLinePosition();
    const float finish = level.levelData().finishLineWorldPosition();
    std::vector<float> found;
    float last = -1;
    for (float fall = start; fall < finish; fall += spacing) {
        const float place = level.FindGoodRespawnPosition(fall).x;
        if (place <= last) continue;  // from there somebody has gone on
        last = place;
        // The target is the first fall, metre by metre, whose respawn place lies at least a metre
        // beyond this one, or else the finish.
        float next = fall;
        while (next < finish && level.FindGoodRespawnPosition(next).x < place + 1) ++next;
        // Counted from the start line: with the start at 10, a place at 130 is given as 120.
        if (!GetsOn(rider, level, fall, next)) found.push_back(place - start);
    }
    made.RemoveNow();
    return found;
}
