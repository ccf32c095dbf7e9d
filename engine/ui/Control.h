#pragma once

#include "engine/core/Event.h"
#include "engine/data/Describe.h"
#include "engine/math/Rect.h"
#include "engine/ui/Pointer.h"

#include <string>

namespace Engine {

/// Something that a finger can use. It looks pressed while a finger holds it.
class Control : public Component, public PressTarget {
public:
    bool isInteractable = true;
    bool isChoosable = true;  ///< for keys and controllers, see Chooser
    std::string sound;        ///< of its use, in place of the usual one, see EventSystem::onUse

    /// Whether it reacts: interactable itself and in all groups that it lies in.
    bool canUse() const;
    /// Whether a finger on its middle would meet it: nothing lies over it, and it is not scrolled away.
    bool isInReach() const;
    /// In pixels of the screen.
    Rect placeOnScreen() const;
    /// Whether it stands for what most players press next: its slab has the colour of the sun.
    bool isSun() const;
    bool isPressed() const { return finger >= 0; }
    /// How far it is down, 0 to 1; a little beyond 0 while it springs back.
    float press() const { return pressShown; }

    /// An arrow key while it is chosen; (1, 0) is to the right. Says whether it had a use for it, or else the
    /// choice moves on.
    virtual bool OnArrow(const Vector2& /*direction*/) { return false; }

    void OnFrame() override;
    void OnHide() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    ENGINE_DESCRIBE(Control, (Component), isInteractable, isChoosable, sound)

protected:
    /// Call it when the player has used it, and whoever heard of that has acted.
    void NoteUse() const;

private:
    int finger = -1;
    float pressShown = 0;
    float released = 1;  ///< the share of its way back up that is behind it
};

/// Tells when it is pressed.
class Button : public Control {
public:
    Event<> onClick;
    Event<> onPointerDown;
    Event<> onPointerUp;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;

    ENGINE_DESCRIBE(Button, (Control), onClick, onPointerDown, onPointerUp)
};

}  // namespace Engine
