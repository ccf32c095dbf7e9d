/*
 * Shows the bar with its menu or editor part and passes on clicks on its home button. Show
 * replaces the button's action, so a call without one drops the last. The title is read from the
 * current menu in OnFrame, so menus need not report a change.
 */
#include "game/menus/HUDTopBar.h"

#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/menus/Menu.h"
#include "game/menus/Popup.h"

using namespace Engine;

ENGINE_TYPE(HUDTopBar)

void HUDTopBar::Show(Mode newMode, std::function<void()> whenHome) {
    object().SetActive(true);
    onHomeButton = std::move(whenHome);
    menuRoot->SetActive(newMode == Mode::Menu);
    editorRoot->SetActive(newMode == Mode::Editor);
}

bool HUDTopBar::isShowing() {
    const auto* bar = FindService<HUDTopBar>();
    return bar && bar->object().isActiveItself();
}

void HUDTopBar::Hide() {
    object().SetActive(false);
}

void HUDTopBar::SetIcon(Icon newIcon) {
    icon = newIcon;
    homeIcon->texture = Resources::Load<Texture>(icon == Icon::Home ? "Icons/home" : "Icons/back");
}

void HUDTopBar::OnFrame() {
    const Menu<>* menu = Menu<>::current();
    titleLabel->text = menu ? menu->localizedTitle() : "";
}

// The first that fits.
void HUDTopBar::OnClickHome() {
    Menu<>* menu = Menu<>::current();
    // An action keeps the click from popup and menu. With neither action nor popup, the Home icon
    // does nothing.
    if (onHomeButton)
        onHomeButton();
    else if (Popup<>* popup = Popup<>::current())
        popup->OnClickBack();
    else if (menu && icon == Icon::Back)
        menu->OnClickClose();
}
