/*
 * Runs the bar at the top: which root shows, where the home button leads and whether the profile
 * is open. openView and icon together decide the button's picture, so SetView and SetIcon both end
 * in ShowIcon. The title is looked up on every frame, so nobody has to report a change of menu.
 */
#include "game/menus/hub/HUDTopBar.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"
#include "game/shell/BetaLogic.h"

using namespace Engine;

ENGINE_TYPE(HUDTopBar)

void HUDTopBar::Show(Mode newMode, std::function<void()> whenHome) {
    object().SetActive(true);
    // Each call replaces the action; one without whenHome clears the last, and OnClickHome then
    // goes on to popups and menus.
    onHomeButton = std::move(whenHome);
    menuRoot->SetActive(newMode == Mode::Menu);
    editorRoot->SetActive(newMode == Mode::Editor);
    SetView(View::None);
}

void HUDTopBar::Hide() {
    object().SetActive(false);
}

void HUDTopBar::SetIcon(Icon newIcon) {
    icon = newIcon;
    ShowIcon();
}

void HUDTopBar::ShowIcon() {
    // An open profile turns even a home icon into a way back, since the click then closes the
    // profile.
    const bool isHome = icon == Icon::Home && openView == View::None;
    homeIcon->texture = Resources::Load<Texture>(isHome ? "Icons/home" : "Icons/back");
}

void HUDTopBar::SetView(View newView) {
    openView = newView;
    profileView->object().SetActive(openView == View::Profile);
    ShowIcon();
}

void HUDTopBar::OnFrame() {
    const Menu<>* menu = Menu<>::current();
    titleLabel->text = openView == View::Profile ? Localisation::Text("Menus/Profile/Title")
                       : menu                    ? menu->localizedTitle()
                                                 : "";
}

// The first that fits.
void HUDTopBar::OnClickHome() {
    Menu<>* menu = Menu<>::current();
    if (openView != View::None)
        SetView(View::None);
    else if (onHomeButton)
        onHomeButton();
    else if (Popup<>* popup = Popup<>::current())
        popup->OnClickBack();
    else if (menu && icon == Icon::Back)
        menu->OnClickClose();
}

void HUDTopBar::ShowProfile(const std::string& userId) {
    if (BetaLogic::RestrictBeta()) return;
    SetView(View::Profile);
    profileView->Setup(userId);
}

void HUDTopBar::ShowProfileTracks(const std::string& userId) {
    if (BetaLogic::RestrictBeta()) return;
    SetView(View::Profile);
    // Setup comes before the click on the tracks, so that they are those of this user.
    profileView->Setup(userId);
    profileView->OnClickTracks();
}
