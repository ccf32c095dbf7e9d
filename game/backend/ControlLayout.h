#pragma once

#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

/// Where the player wants the buttons of a race, from the middle of the lower edge of a screen that is 1920
/// units wide and 1080 high. On a screen of another shape each keeps to its corner.
struct ControlLayout {
    static constexpr Engine::Vector2 screen{1920, 1080};

    Engine::Vector2 restartButtonPosition{860, 750};
    Engine::Vector2 throttleButtonPosition{-760, 150};
    Engine::Vector2 brakeButtonPosition{-860, 350};
    Engine::Vector2 leanRightButtonPosition{860, 350};
    Engine::Vector2 leanLeftButtonPosition{760, 150};

    ENGINE_DESCRIBE(ControlLayout, (), restartButtonPosition, throttleButtonPosition, brakeButtonPosition,
                    leanRightButtonPosition, leanLeftButtonPosition)
};
