#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Toggle.h"
#include "game/menus/Menu.h"

#include <functional>

/// The first thing that a new player sees: he accepts the terms, or does not play.
class TermsOfServiceMenu : public BareMenu<TermsOfServiceMenu> {
public:
    /// Whether he has accepted them, now or in an earlier run.
    static bool agreedToTos();

    Engine::Ref<Engine::Button> continueButton;
    Engine::Ref<Engine::Toggle> toggle;

    void Init(std::function<void()> whenAccepted) { onClose = std::move(whenAccepted); }

    void OnCreate() override;
    void OnEnter() override;
    void OnToggleChange(bool isOn);
    void OnClickContinue();
    void OnClickViewTermsOfService();
    void OnClickViewPrivacyPolicy();

    ENGINE_DESCRIBE(TermsOfServiceMenu, (BareMenu), continueButton, toggle, OnToggleChange, OnClickContinue,
                    OnClickViewTermsOfService, OnClickViewPrivacyPolicy)

private:
    std::function<void()> onClose;
};
