#pragma once

#include "game/physics/PhysicsSystem.h"

#include <vector>

class Bike;

/// Remembers a bike at many points of its way, so that a test ride can go back to one of them.
class PlayerPhysicsStatePool {
public:
    /// To be called after every step; keeps a state for each stretch of the way. A crashing bike is left out.
    void Record(const Bike& bike, float raceTime);
    /// Forgets what lies behind the state nearest to a time, to go on from there; everything for a negative
    /// one.
    void Restart(float fromTime);
    /// Puts a bike back as it was nearest to a time, riding on or standing still.
    void RestoreBikeToTime(Bike& bike, float time, bool restoreVelocity) const;

    float recordingLength() const { return states.empty() ? 0 : states.back().raceTime; }

private:
    struct PhysicsState {
        VerletPhysics::PhysicsSystem::ParticleState particleState;
        double frontWheelX;  ///< physics units
        float raceTime;
    };
    size_t FindClosest(float time) const;

    std::vector<PhysicsState> states;
    double nextSampleX = 0;
};
