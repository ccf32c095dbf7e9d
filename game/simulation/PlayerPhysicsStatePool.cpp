/*
 * Keeps bike states sampled by distance and finds them again by race time. Record appends a state,
 * Restart cuts the list behind one, and RestoreBikeToTime writes one back into a bike. The states
 * stay in order of time, on which the search relies.
 */
#include "game/simulation/PlayerPhysicsStatePool.h"

#include "engine/core/Log.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"

#include <cassert>

namespace {

constexpr double sampleDistance = 4;  // physics units

}  // namespace

void PlayerPhysicsStatePool::Record(const Bike& bike, float raceTime) {
    const double x = bike.frontWheel->position().x;
    if (bike.isCrashing || x < nextSampleX) return;
    assert((states.empty() || states.back().raceTime <= raceTime) && "a ride that goes back calls Restart");
    // A fast step still adds one state: with the next sample at 0 and x at 9, it moves on to 12.
    states.push_back({bike.CopyParticles(), x, raceTime});
    while (nextSampleX < x) nextSampleX += sampleDistance;
}

void PlayerPhysicsStatePool::Restart(float fromTime) {
    if (fromTime < 0 || states.empty()) {
        states.clear();
        nextSampleX = 0;
        return;
    }
    // The state found stays as the last one, hence the + 1.
    states.resize(FindClosest(fromTime) + 1);
    nextSampleX = states.back().frontWheelX + sampleDistance;
}

void PlayerPhysicsStatePool::RestoreBikeToTime(Bike& bike, float time, bool restoreVelocity) const {
    if (states.empty()) {
        Engine::Log::Warning("Didn't restore bike state because no state was recorded");
        return;
    }
    bike.SetParticles(states[FindClosest(time)].particleState);
    if (restoreVelocity) return;
    // Verlet particles carry their velocity as the difference between both positions, so equal
    // ones are at rest.
    for (const auto& object : bike.physicsObjects())
        for (const auto& particle : object->particles()) particle->oldPosition = particle->position;
}

// The earlier one of two that are equally near.
size_t PlayerPhysicsStatePool::FindClosest(float time) const {
    // Needs a state, which both callers check. A time before the first one gives 0.
    size_t i = 0;
    while (i + 1 < states.size() && states[i + 1].raceTime <= time) ++i;
    if (i + 1 == states.size()) return i;
    return states[i + 1].raceTime - time < time - states[i].raceTime ? i + 1 : i;
}
