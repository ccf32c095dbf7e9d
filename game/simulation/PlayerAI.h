#pragma once

#include "engine/core/Component.h"
#include "game/simulation/PhysicsInput.h"

/// A computer driver, on an object below the racer that it drives.
class PlayerAI : public Engine::Component {
public:
    /// The racer stands in his level.
    virtual void OnInit() {}
    /// The controls of this step.
    virtual PhysicsInput HandleInput() = 0;
};
