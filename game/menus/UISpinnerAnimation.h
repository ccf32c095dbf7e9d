#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// Turns its object evenly, as long as something goes on.
class UISpinnerAnimation : public Engine::Component {
public:
    float speed = -360;  ///< degrees in a second; clockwise is negative

    void OnFrame() override;

    ENGINE_DESCRIBE(UISpinnerAnimation, (Engine::Component), speed)
};
