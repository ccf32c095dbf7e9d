#pragma once

#include "engine/core/Event.h"
#include "engine/core/Veto.h"
#include "engine/ui/Pointer.h"

#include <memory>
#include <vector>

namespace Engine {

class Control;
class Graphic;

/// Hands fingers and the mouse to what they meet on the canvases. There is one for the whole run.
class EventSystem : public Component {
public:
    // For whoever lets them sound.
    Event<const Control&> onUse;  ///< the player has used a control
    Event<> onBack;               ///< he has gone back without one

    /// The graphic that a finger at a place of the screen would meet; none when it would reach the world. A
    /// place may lie beyond the edge, where a list goes on.
    static Graphic* Find(const Vector2& position);
    /// Whom the back key would reach now: the uppermost of what covers the screen. None when there is none.
    static BackTarget* backTarget();
    /// Who presses again at the same place within this time, in seconds, means what he has pressed first, and
    /// nothing that has come in its place.
    static constexpr double doubleClickTime = 0.4;
    /// What spends something takes no press at all so soon after another one, even if nobody took that.
    static constexpr double hastyTime = 0.3;
    /// What comes without having been asked for takes no press for so long: whatever the player presses by
    /// then is for what he saw before.
    static constexpr double secondsToReady = 0.5;
    /// Seconds since the start, where a frame that takes long counts as a short one: whatever was pressed
    /// meanwhile was for what the player saw before it.
    double time() const { return seenTime; }
    /// Something else comes, though its buttons may be the same: a double click ends before it.
    void BeginScreen();
    /// The same for what nobody has asked for, see secondsToReady.
    void BeginUnasked();
    /// As long as somebody holds on to one of these, no control reacts; then another screen begins.
    [[nodiscard]] std::shared_ptr<const void> SwitchOff();
    bool isOff() const { return offSwitch.isTaken() || framesUnseen > 0 || timeToSee > 0; }

    EventSystem();
    void OnFrame() override;

private:
    // A finger that is down, and who has it.
    struct Hold {
        PointerEvent event;
        Ref<Component> pressed, dragged;
        bool isDragging = false;
    };

    struct Click {
        Vector2 place{0, 0};
        Ref<Component> pressed;
        double time = -2 * doubleClickTime;  ///< see EventSystem::time
    };

    void Update();
    void GoBack();
    void LetGo();
    void Begin(int finger, const Vector2& position);
    void Move(Hold& hold, const Vector2& position);
    void End(Hold& hold);
    void Release(Hold& hold);
    Hold* FindHold(int finger);
    bool isTooHasty(const Vector2& position, const Component& target) const;
    void FollowMouse();

    Veto offSwitch;
    std::vector<Hold> holds;
    Click lastClick;  ///< of those that something took
    Click lastTouch;  ///< up to the last frame, whether or not anything took it
    double seenTime = 0;
    double lastBackTime = -2 * doubleClickTime;  ///< likewise; who presses that key twice goes one step
    int framesUnseen = 0;                        ///< until the player sees what has come unasked
    double timeToSee = 0;                        ///< that he has then, until it takes presses
    Ref<Component> hovered;
    Vector2 mouse{0, 0};  ///< where it was when something was last looked for below it
};

}  // namespace Engine
