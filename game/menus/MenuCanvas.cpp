#include "game/menus/MenuCanvas.h"

#include "engine/data/Type.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/Popup.h"
#include "game/menus/hub/MainMenu.h"

using namespace Engine;

ENGINE_TYPE(MenuCanvas)

void MenuCanvas::OnClickClose() {
    Menu<>* menu = Menu<>::current();
    if (MenuTransition::isTransitioning() || Popup<>::isShowingPopup() || !menu) return;
    if (menu->object().isActive() && menu->parent && !menu->isMenuStash()) menu->OnClickClose();
}
