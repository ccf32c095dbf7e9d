#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Vector.h"

namespace Engine {

class Camera;
class Rectangle;

/// What a finger, or the mouse, does on a canvas. All places are in pixels of the screen from its lower left
/// corner.
struct PointerEvent {
    int finger = 0;
    Vector2 position{0, 0};
    Vector2 start{0, 0};     ///< where the finger came down
    Vector2 movement{0, 0};  ///< since the last event
    Ref<Camera> viewer;      ///< the camera that sees the canvas

    /// A place of the screen in the coordinates of a rectangle.
    static Vector2 PlaceIn(Rectangle& rectangle, const Vector2& position, const Camera& viewer);
    Vector2 PlaceIn(Rectangle& rectangle) const;
};

// Components that want to hear of fingers derive from one or several of these. An event goes to the nearest
// one at or above the graphic that the finger met.

class PressTarget {
public:
    virtual ~PressTarget() = default;
    virtual void OnPointerDown(const PointerEvent&) {}
    /// The finger was lifted, wherever it is now, or something else took it over.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// It was lifted where it came down. Follows OnPointerUp.
    virtual void OnClick(const PointerEvent&) {}
};

/// Takes all movements of the finger that came down on it until it is lifted. When the finger came down on a
/// button in it, the button loses the finger as soon as it moves.
class DragTarget {
public:
    virtual ~DragTarget() = default;
    /// The finger came down and may begin to move.
    virtual void OnPotentialDrag(const PointerEvent&) {}
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
};

/// Hears of the mouse above it, whether or not its button is held.
class HoverTarget {
public:
    virtual ~HoverTarget() = default;
    virtual void OnPointerEnter() {}
    virtual void OnPointerExit() {}
};

/// Hears of the back key, or of the button for it on a controller, when it is the uppermost one that can be
/// used.
class BackTarget {
public:
    virtual ~BackTarget() = default;
    virtual void OnBack() = 0;
};

class WheelTarget {
public:
    virtual ~WheelTarget() = default;
    /// The mouse's wheel was turned above it by some notches; away from the player is positive.
    virtual void OnWheel(float notches) = 0;
};

}  // namespace Engine
