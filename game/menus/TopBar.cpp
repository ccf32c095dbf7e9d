/*
 * Runs a single bar, which the first SetActive(true) makes from its template and later calls only
 * switch on or off. Show() remembers the menu below and Update() arranges the parts for it; Hide()
 * forgets the menu. Being hidden differs from being inactive: a hidden bar keeps its object
 * switched on, and only its animation and its touches change.
 */
#include "game/menus/TopBar.h"

#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/menus/MenuCanvas.h"

using namespace Engine;

ENGINE_TYPE(TopBar)

namespace {

PerRun<Ref<TopBar>> topBar;

}  // namespace

TopBar* TopBar::instance() {
    return *topBar;
}

bool TopBar::isActive() {
    // Stays true while the bar is merely hidden by Hide().
    return *topBar && (*topBar)->object().isActiveItself();
}

void TopBar::SetActive(bool isActive) {
    // Switching off a bar that does not exist yet makes none.
    if (isActive && !*topBar)
        *topBar = Resources::Load<Template>("Menu/Widgets/TopBar")
                      ->Instantiate(&Service<MenuCanvas>().root())
                      .Find<TopBar>();
    if (*topBar) (*topBar)->object().SetActive(isActive);
}

void TopBar::Show(Menu<>& menu) {
    if (!menu.showTopbar()) return Hide();
    menuBelow = menu;
    Update();
}

void TopBar::Update() {
    const Menu<>* menu = menuBelow;
    if (!menu) return;
    object().SetSiblingIndex(object().parent()->children().size());  // over all menus
    mainMenuRoot->SetActive(menu->isMainMenu());
    subMenuRoot->SetActive(!menu->isMainMenu());
    // Fills in the title at once, so that the layout further down measures the new words.
    OnFrame();
    wallet->SetActive(menu->showsWallet());
    ways->SetActive(!menu->showsWallet());
    // Listeners come before the layout, so that what they switch on or off is laid out too.
    onShow(*menu);
    // Else what has just been switched on lies anywhere in the first picture.
    LayOut(*object().Find<Rectangle>());
    SetShown(true);
}

void TopBar::Hide() {
    menuBelow = nullptr;
    SetShown(false);
}

// Some menus change their title, and the player his language.
void TopBar::OnFrame() {
    if (menuBelow) menuTitleLabel->text = menuBelow->localizedTitle();
}

void TopBar::SetShown(bool isShown) {
    animator->Set("Showing", isShown);
    // Touches are shut out at once, without waiting for the animation.
    group->isInteractable = group->blocksTouches = isShown;
}

void TopBar::OnClickClose() {
    // The click goes to the current menu, which need not be menuBelow.
    if (Menu<>* menu = Menu<>::current()) menu->OnClickClose();
}
