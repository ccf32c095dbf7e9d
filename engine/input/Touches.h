#pragma once

#include "engine/math/Vector.h"

#include <vector>

namespace Engine {

/// A finger on the screen, or the mouse while its left button is held.
struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended };

    int finger;        ///< the same for as long as it stays on the screen; the mouse is 0
    Vector2 position;  ///< in pixels from the lower left corner
    Phase phase;       ///< what it did since the last frame
};

/// The fingers on the screen and the mouse as they stand in this frame. One that was lifted is there for one
/// more frame.
namespace Touches {

const std::vector<Touch>& all();
/// Where the mouse points, also while its button is not held; outside the screen until there is one.
const Vector2& mouse();
/// How far the mouse's wheel was turned in this frame, in notches; forwards, away from the player, is
/// positive.
float wheel();

// What the player does, from the window or in his place. It counts from the next frame's input on.
void Begin(const Vector2& position, int finger = 0);
void Move(const Vector2& position, int finger = 0);
void End(int finger = 0);
void TurnWheel(float notches);

}  // namespace Touches
}  // namespace Engine
