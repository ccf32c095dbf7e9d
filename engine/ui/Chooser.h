#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/math/Vector.h"

#include <array>
#include <cmath>
#include <vector>

namespace Engine {

class Brush;
class Control;
class InputField;
class SceneObject;

/// Stands beside a control, or on a card with several: what the Chooser should know of it.
class KeyHint : public Component {
public:
    bool isFirst = false;  ///< keys begin with it, whatever else there is
    /// It spends, deletes or ends something for good, so it takes no hasty press, see EventSystem::hastyTime,
    /// and keys never begin with it. Where it comes first all the same, the ring waits for a key, which does
    /// no more than show it. Who has been led away from it, as by a popup, is back there with the next arrow.
    bool isFinal = false;
    bool isLast = false;  ///< leads away: they begin with it only as long as there is nothing else
    bool isCard = false;  ///< arrows lead from card to card, to the largest control of each

    static bool IsFinal(const Component& control);

    ENGINE_DESCRIBE(KeyHint, (Component), isFirst, isFinal, isLast, isCard)
};

/// Lets keys and controllers use all that fingers can use on canvases that allow it: arrows and sticks move a
/// ring from control to control, Enter and the lower button press the one in it. On a new screen it begins
/// with the sun-coloured one of those that are seen, unless a KeyHint says otherwise, also when that comes
/// later: it stays only where an arrow has led it, or has moved what it is around. The mouse, or a finger,
/// sends it away: the next key brings it back, and Enter also presses what everybody looks at.
class Chooser : public Component {
public:
    /// What the ring is around; none while it is away.
    Control* chosen() const { return isShown && !isLost ? current.get() : nullptr; }

    /// Shows the ring before any key was pressed, to who does not know yet that keys work.
    void Begin() { isShown = true; }
    /// Moves the ring, if there is one, to what has just become the next thing to press.
    void GoOn(Control& next);

    /// Looks at the keys of this frame; for the EventSystem.
    void Update();
    /// For the EventSystem, likewise.
    void BeginScreen();
    void OnFrame() override;
    /// Draws the ring when it is around an object; for the Canvas.
    void Draw(const SceneObject& object, Brush& brush) const;

private:
    void Choose();
    bool hasBetter() const;
    Control* TakeEarlier(const std::vector<Control*>& controls, bool isFinal);
    bool LeadOut(InputField& field);
    void FollowArrows();
    void Move(const Vector2& direction);
    Control* FindNext(const Vector2& direction) const;
    void Show(Control& control);
    bool isObvious() const;
    bool isTooHasty() const;
    void Press(bool isNew);

    Ref<Control> current;
    std::vector<Ref<Control>> earlier;  ///< where arrows led below a popup, for when it closes
    bool isShown = false;               ///< the player uses keys or a controller
    bool isLost = false;                ///< there is nothing to choose
    bool isOwnChoice = false;  ///< arrows led there or are for it, so it does not give way to anything
    Ref<Control> pressed;
    Ref<Control> lastPressed;
    double lastPressTime = never;  ///< when it was let go, on EventSystem::time
    double lastKeyTime = never;    ///< likewise, when a key for that came, whether or not anything took it
    /// On Clock::unscaledTime, when each arrow that is held moves on. One that was held when the screen came,
    /// such as the throttle, never does.
    std::array<double, 4> nextMoves{never, never, never, never};
    static constexpr double never = INFINITY;
};

}  // namespace Engine
