#pragma once

#include "engine/input/Touches.h"

#include <algorithm>

namespace Utils::InputUtil {

/// How many fingers are on the screen.
inline int GetTouchCount() {
    return static_cast<int>(std::ranges::count_if(Engine::Touches::all(), [](const Engine::Touch& touch) {
        return touch.phase != Engine::Touch::Phase::Ended;
    }));
}

}  // namespace Utils::InputUtil
