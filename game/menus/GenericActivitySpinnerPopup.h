#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Text.h"
#include "game/backend/CancelableRequest.h"
#include "game/menus/Popup.h"

#include <string>

/// Says that something is going on, which the player waits for as long as he likes.
class GenericActivitySpinnerPopup : public Popup<GenericActivitySpinnerPopup> {
public:
    Engine::Ref<Engine::Text> text;
    Engine::Ref<Engine::SceneObject> background;  ///< behind the wheel

    /// Shows it while something is done that the player may call off. `begin` gets the listener of its
    /// requests; when he goes back they end with it, and the promise stays silent.
    template <class Begin>
    static auto Wait(std::string title, Begin begin) {
        GenericActivitySpinnerPopup& popup = *Open();
        const auto promise = begin(CancelableRequest::Renew(popup, popup.request));
        popup.Init(std::move(title), promise);
        return promise;
    }

    /// Whoever calls it closes the popup.
    GenericActivitySpinnerPopup& Init(std::string title);
    /// Closes itself as soon as the promise has settled, either way. When the player goes back the work goes
    /// on.
    template <class T>
    void Init(std::string title, const Engine::Promise<T>& promise, bool showsBackground = true) {
        Init(std::move(title));
        background->SetActive(showsBackground);
        promise.Finally(*this, [this] { Close(); });
    }

    void OnClickBack() override;

    ENGINE_DESCRIBE(GenericActivitySpinnerPopup, (Popup), text, background)

private:
    Engine::Ref<CancelableRequest> request;
};
