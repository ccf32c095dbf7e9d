#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

#include <string>

/// Says that something is going on, which the player has to wait for.
class GenericActivitySpinnerPopup : public Popup<GenericActivitySpinnerPopup> {
public:
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::SceneObject> background;  ///< behind the wheel

    /// Whoever calls it closes the popup.
    GenericActivitySpinnerPopup& Init(std::string title);
    /// Closes itself as soon as the promise has settled, either way.
    template <class T>
    void Init(std::string title, const Engine::Promise<T>& promise, bool showsBackground = true) {
        Init(std::move(title));
        background->SetActive(showsBackground);
        promise.Finally(*this, [this] { Close(); });
    }

    /// What is going on goes on: there is no way back.
    void OnClickBack() override {}

    ENGINE_DESCRIBE(GenericActivitySpinnerPopup, (Popup), text, background)
};
