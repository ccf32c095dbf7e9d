/*
 * Keeps the button to go on locked until the toggle is on, then stores the consent in the
 * preferences and tells whoever waits for it. The stored number is what agreedToTos reads in later
 * runs. The two texts open as help pages and leave the consent as it is.
 */
#include "game/shell/TermsOfServiceMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/input/Devices.h"
#include "engine/ui/Chooser.h"
#include "game/options/HelpManager.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(TermsOfServiceMenu)

namespace {

constexpr const char* agreedKey = "AgreedToTOS";

}  // namespace

bool TermsOfServiceMenu::agreedToTos() {
    return Application::Current().preferences.GetInt(agreedKey) == 1;
}

void TermsOfServiceMenu::OnCreate() {
    Menu::OnCreate();
    // The toggle has told of no change yet, so its first state is passed on by hand; else the
    // button might not match it.
    OnToggleChange(toggle->isOn());
}

void TermsOfServiceMenu::OnEnter() {
    if (!Devices::hasTouchScreen()) Service<Chooser>().Begin();
}

void TermsOfServiceMenu::OnToggleChange(bool isOn) {
    continueButton->isInteractable = isOn;
    if (isOn) Service<Chooser>().GoOn(*continueButton);
}

void TermsOfServiceMenu::OnClickContinue() {
    Preferences& preferences = Application::Current().preferences;
    preferences.SetInt(agreedKey, 1);
    preferences.Save();
    // The exchange empties onClose before the call, so a second click cannot run the action again.
    if (const auto action = std::exchange(onClose, {})) action();
    Close();
}

void TermsOfServiceMenu::OnClickViewTermsOfService() {
    HelpManager::ShowPage("terms");
}

void TermsOfServiceMenu::OnClickViewPrivacyPolicy() {
    HelpManager::ShowPage("privacy");
}
