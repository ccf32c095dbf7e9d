#pragma once

#include "engine/math/Vector.h"
#include "game/simulation/PlayerAI.h"

/// A computer driver who rides by rules: he looks at which wheels touch the ground, how far the rear shock is
/// pressed together, and where his wheels will land. He plans nothing; each step is decided anew.
class FuzzyAI : public PlayerAI {
public:
    PhysicsInput HandleInput() override;

private:
    // All lengths are in physics units, all angles in degrees.

    /// A wheel's centre in free flight.
    struct Flight {
        Engine::Vector2 position, oldPosition;
        float radius;
        float time = 0;  ///< seconds so far
        bool didHit = false;
    };

    PhysicsInput RideOnRearWheel();
    PhysicsInput Fly() const;

    Flight FrontWheel() const;
    Flight RearWheel() const;
    void Fall(Flight& wheel) const;
    /// Follows a wheel until it touches the ground, for some seconds at most.
    void FindHit(Flight& wheel, float longest) const;

    float HeightAt(float x) const;
    /// How the ground rises over a rear wheel's radius.
    float SlopeAt(float x) const;
    /// How far the front wheel stands above the rear one.
    float Pitch() const;

    bool isWheelieHigh = false;  ///< the front wheel is high up and must come down a good deal
};
