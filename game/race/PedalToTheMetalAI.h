#pragma once

#include "game/race/PlayerAI.h"

/// A computer driver who keeps the throttle open and only leans.
class PedalToTheMetalAI : public PlayerAI {
public:
    PhysicsInput HandleInput() override;
};
