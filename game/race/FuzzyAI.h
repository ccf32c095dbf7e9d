#pragma once

#include "game/race/PlayerAI.h"

#include <algorithm>

class Bike;

/// A computer driver who keeps no plan. He looks at which wheels touch the ground, how far the rear shock is
/// pressed together and, in the air, where he will land.
class FuzzyAI : public PlayerAI {
public:
    double skill = 1;    ///< from 0, who notices late what his bike does, to 1, who notices it at once
    double courage = 1;  ///< from 0, who rides slowly, to 1, who goes as fast as the bike can
    bool leans = true;   ///< else he does nothing but hold the throttle

    /// Each one notices less than the one before.
    void SetNumber(int number) override { skill = std::max(1 - 0.1 * number, 0.0); }
    PhysicsInput HandleInput() override;

private:
    PhysicsInput Decide();
    PhysicsInput RideWheelie(const Bike& bike);
    PhysicsInput Fly(const Bike& bike) const;

    PhysicsInput decision;
    int stepsToDecision = 0;
    bool isWheelieHigh = false;  ///< he leans forward until the bike is nearly down
};
