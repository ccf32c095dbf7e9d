/*
 * Fills the controls from the stored values and writes changes back as they are made. Auto
 * throttle goes into the Settings record, the language into the application's preferences. The
 * click handlers only open further popups.
 */
#include "game/options/OptionsPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/account/SelectNationPopup.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/menus/Menu.h"
#include "game/options/NeedHelpPopup.h"
#include "game/options/OptionsConfigureButtonsPopup.h"
#include "game/options/SoundOptionsPopup.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

ENGINE_TYPE(OptionsPopup)

void OptionsPopup::Init() {
    autoThrottle->SetOn(UserDataManager::Get<Settings>().data.generalAutoThrottle);
    // The comparison gives 1 for Swedish and 0 for every other language, which is the tab to
    // choose.
    languages->Choose(Localisation::language() == NameOf(Language::Swedish));
}

void OptionsPopup::OnChangeAutoThrottle(bool isOn) {
    auto& settings = UserDataManager::Get<Settings>();
    // Skips the save when the toggle reports what is already stored.
    if (settings.data.generalAutoThrottle == isOn) return;
    settings.data.generalAutoThrottle = isOn;
    settings.Save();
}

void OptionsPopup::OnChangeLanguage(int index) {
    // The index of the tab is taken as the enum's value, so the tabs must stand in the order of
    // Language.
    const std::string name = NameOf(static_cast<Language>(index));
    Localisation::SetLanguage(name);
    Application::Current().preferences.SetText("LocalizationLanguage", name);
    Application::Current().preferences.Save();
    Tell(Menu<>::current(), Moment::BeforeEnter);  // it writes its texts anew
}

void OptionsPopup::OnClickPlaySound() {
    SoundOptionsPopup::Open()->Init();
}

void OptionsPopup::OnClickConfigureRaceButtons() {
    OptionsConfigureButtonsPopup::Open()->Init();
}

void OptionsPopup::OnClickChangeNation() {
    SelectNationPopup::Open();
}

void OptionsPopup::OnClickHelp() {
    NeedHelpPopup::Open();
}
