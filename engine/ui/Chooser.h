#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"

#include <vector>

namespace Engine {

class Brush;
class Control;
class SceneObject;

/// Lets keys and controllers use all that fingers can use on canvases that allow it: arrows and sticks move a
/// ring from control to control, Enter and the lower button press the one in it. On a new screen it begins
/// with the sun-coloured one. The mouse, or a finger, sends it away.
class Chooser : public Component {
public:
    /// What the ring is around; none while it is away.
    Control* chosen() const { return isShown && !isLost ? current.get() : nullptr; }

    /// Looks at the keys of this frame; for the EventSystem.
    void Update();
    /// Draws the ring when it is around an object; for the Canvas.
    void Draw(const SceneObject& object, Brush& brush) const;

private:
    void Choose();
    void Move(const Vector2& direction);
    void Show(Control& control);
    bool isNewArrow(const Vector2& direction);
    void Press(bool isNew);

    Ref<Control> current;
    std::vector<Ref<Control>> earlier;  ///< what was chosen below a popup, for when it closes
    bool isShown = false;               ///< the player uses keys or a controller
    bool isLost = false;                ///< there is nothing to choose
    double foundTime = 0;               ///< on Clock::unscaledTime, when there was something again
    Ref<Control> pressed;
    Vector2 heldArrow{0, 0};
    double nextRepeat = 0;  ///< on Clock::unscaledTime
};

}  // namespace Engine
