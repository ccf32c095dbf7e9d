#pragma once

#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/backend/ControlLayout.h"
#include "game/menus/Popup.h"
#include "game/options/DraggableButton.h"

#include <vector>

/// Where the player lays the buttons of a race as his thumbs want them, and sees which keys do the same.
class OptionsConfigureButtonsPopup : public Popup<OptionsConfigureButtonsPopup>,
                                     public Engine::PressTarget,
                                     public Engine::DragTarget {
public:
    Engine::Ref<Engine::Text> actionText;  ///< what to do, or which button is held
    /// What the buttons must stay on. It is as large as in a race, and its pivot is where layouts begin.
    Engine::Ref<Engine::Rectangle> buttonArea;
    Engine::Ref<DraggableButton> restart, throttle, brake, leanRight, leanLeft;

    void Init();
    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnPointerUp(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    /// The buttons keep their places when the window changes its shape.
    void OnFrame() override;
    void OnEndDrag(const Engine::PointerEvent& event) override { OnPointerUp(event); }
    void OnClickDefault();
    void OnClickMirror();
    /// Keeps the layout; all other ways out leave it as it was.
    void OnClickClose();

    ENGINE_DESCRIBE(OptionsConfigureButtonsPopup, (Popup), actionText, buttonArea, restart, throttle, brake,
                    leanRight, leanLeft, OnClickDefault, OnClickMirror, OnClickClose)

private:
    struct Place {
        Engine::Ref<DraggableButton> button;
        Engine::Vector2 ControlLayout::*position;
    };
    std::vector<Place> places() const;
    void Show();
    void Hold(DraggableButton* button);
    /// Takes the places of the buttons into the layout.
    void TakePlaces();

    ControlLayout layout;             ///< as it is shown
    Engine::Vector2 shownArea{0, 0};  ///< the size for which it is laid out
    Engine::Ref<DraggableButton> draggingButton;
    Engine::Vector2 draggingButtonOffset{0, 0};
};
