/*
 * Runs the bar that lies over menus, races and the editor. Show switches it on, sets its mode and
 * decides what the home button does. That action, the unfolded panel and the icon are the state
 * that OnClickHome weighs up, also when the player goes back by other means. OnClickShop borrows
 * the home action while the rider's menu lies over a race and gives it back when that menu closes.
 */
#include "game/developer/HUDTopBar.h"

#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/developer/RiderCustomizeMenu.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/hub/HUDProfile.h"
#include "game/options/HelpManager.h"
#include "game/options/OptionsPopup.h"
#include "game/play/BetaLogic.h"
#include "game/race/GameMode.h"
#include "game/tracks/MyTracksMenu.h"

#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::UserData::PlayerProgression;

ENGINE_TYPE(HUDTopBar)

void HUDTopBar::OnCreate() {
    userNameLabel->text = Service<ZarvoNet::GlobalSettings>().playerUsername();
    profilePicture->LoadAvatar();
    SetView(View::None);
}

void HUDTopBar::Show(Mode newMode, std::function<void()> whenHome) {
    object().SetActive(true);
    // Replaces the former action even when none is given, so a plain Show clears it.
    onHomeButton = std::move(whenHome);
    SetMode(newMode);
    CountUpXP();
}

bool HUDTopBar::isShowing() {
    // The bar may not exist yet, which counts as not showing.
    const auto* bar = FindService<HUDTopBar>();
    return bar && bar->object().isActiveItself();
}

void HUDTopBar::Hide() {
    object().SetActive(false);
}

void HUDTopBar::SetMode(Mode newMode) {
    shownMode = newMode;
    menuRoot->SetActive(newMode == Mode::Menu);
    editorRoot->SetActive(newMode == Mode::Editor);
}

void HUDTopBar::SetView(View newView) {
    shownView = newView;
    settingsPanel->SetActive(newView == View::Settings);
    chatPanel->SetActive(newView == View::Chat);
}

void HUDTopBar::SetIcon(Icon newIcon) {
    icon = newIcon;
    homeIcon->texture = Resources::Load<Texture>(icon == Icon::Home ? "Icons/home" : "Icons/back");
}

void HUDTopBar::CountUpXP() {
    const float progress = UserDataManager::Get<PlayerProgression>().data.levelProgress();
    // Starts from 0 at each Show, so the bar fills up again even if nothing was gained since.
    xpBar->value = 0;
    Animate(*this).Unscaled().Change(*xpBar, &ProgressBar::value, progress, 1);
}

void HUDTopBar::OnFrame() {
    const Menu<>* menu = Menu<>::current();
    titleLabel->text = menu ? menu->localizedTitle() : "";
}

// The first that fits.
void HUDTopBar::OnClickHome() {
    Menu<>* menu = Menu<>::current();
    // Each click does one thing. With the chat unfolded and a popup open, the first click folds
    // the chat and the second reaches the popup, unless a home action is set, which comes before
    // popups and menus. In MyTracksMenu with the home icon nothing is left to do.
    if (shownView != View::None) {
        SetView(View::None);
    } else if (onHomeButton) {
        onHomeButton();
    } else if (Popup<>* popup = Popup<>::current()) {
        popup->OnClickBack();
    } else if (menu && icon == Icon::Back) {
        menu->OnClickClose();
    } else if (menu && !dynamic_cast<MyTracksMenu*>(menu)) {
        Menu<>::CloseAll();
        MyTracksMenu::Open();
    }
}

// --- Ways to other screens

void HUDTopBar::OnClickOptions() {
    OptionsPopup::Open()->Init();
}

void HUDTopBar::OnClickShop() {
    // In the rider's menu the same button leads out again.
    if (dynamic_cast<RiderCustomizeMenu*>(Menu<>::current())) return OnClickHome();
    SetView(View::None);
    GameMode* race = FindInScenes<GameMode>();
    if (!race) {
        RiderCustomizeMenu::Open();
        return;
    }
    RiderCustomizeMenu::OpenOver(*race);
    // The way home leads back to the race alone, meanwhile.
    auto& menu = *FindInScenes<RiderCustomizeMenu>();
    // The menu's former onClose is kept and runs first; then the home action returns, if the bar
    // still exists. Taking the action away meanwhile lets OnClickHome get as far as the menu.
    menu.onClose = [bar = Ref(*this), home = std::exchange(onHomeButton, {}), goOn = menu.onClose] {
        goOn();
        if (bar) bar->onHomeButton = home;
    };
}

void HUDTopBar::OnClickChat() {
    if (!BetaLogic::RestrictBeta()) Toggle(View::Chat);
}

void HUDTopBar::OnClickHelp() {
    if (!BetaLogic::RestrictBeta()) HelpManager::ShowFAQs();
}

void HUDTopBar::ShowProfile(const std::string& userId) {
    if (!BetaLogic::RestrictBeta()) HUDProfile::Open()->Setup(userId);
}

void HUDTopBar::ShowProfileTracks(const std::string& userId) {
    if (BetaLogic::RestrictBeta()) return;
    HUDProfile& profile = *HUDProfile::Open();
    profile.Setup(userId);
    // Chooses the last panel: with four panels that is index 3.
    const int last = static_cast<int>(profile.panels.size()) - 1;
    profile.tabs->Choose(last);
    profile.OnChangeTab(last);
}
