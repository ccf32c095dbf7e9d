/*
 * Holds the player at the terms until he agrees, and keeps his answer in the preferences. The
 * toggle opens and shuts the continue button; that button stores the answer, runs onClose and
 * closes the menu. agreedToTos() reads the same key, and only a 1 counts as agreed.
 */
#include "game/menus/TermsOfServiceMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/input/Browser.h"
#include "game/backend/GlobalSettings.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(TermsOfServiceMenu)

namespace {

constexpr const char* agreedKey = "AgreedToTOS";

void OpenPage(std::string_view name) {
    Browser::Open(ZarvoNet::GlobalSettings::Current().serverUrl + "pages/" + std::string(name) + ".html");
}

}  // namespace

bool TermsOfServiceMenu::agreedToTos() {
    return Application::Current().preferences.GetInt(agreedKey) == 1;
}

void TermsOfServiceMenu::OnCreate() {
    Menu::OnCreate();
    // The button has to match the toggle from the start, before a first change is reported.
    OnToggleChange(toggle->isOn());
}

void TermsOfServiceMenu::OnToggleChange(bool isOn) {
    continueButton->isInteractable = isOn;
}

void TermsOfServiceMenu::OnClickContinue() {
    Preferences& preferences = Application::Current().preferences;
    preferences.SetInt(agreedKey, 1);
    preferences.Save();
    // onClose is emptied before its action runs, so the action cannot run twice, even if it or
    // Close() comes back to onClose.
    if (const auto action = std::exchange(onClose, {})) action();
    Close();
}

void TermsOfServiceMenu::OnClickViewTermsOfService() {
    OpenPage("terms");
}

void TermsOfServiceMenu::OnClickViewPrivacyPolicy() {
    OpenPage("privacy");
}
