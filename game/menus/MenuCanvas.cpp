#include "game/menus/MenuCanvas.h"

#include "engine/core/Scene.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "game/menus/HomeButton.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/Popup.h"

using namespace Engine;

ENGINE_TYPE(MenuCanvas)

void MenuCanvas::BlurBehind(bool isBlurred) {
    object().Find<Canvas>()->blurBehind = isBlurred ? 1.f : 0.f;
}

void MenuCanvas::OnClickClose() {
    Menu<>* menu = Menu<>::current();
    if (MenuTransition::isTransitioning() || Popup<>::isShowingPopup() || !menu) return;
    if (menu->object().isActive() && menu->parent && !menu->isMenuStash())
        menu->OnClickClose();
    else if (auto* home = FindInScenes<HomeButton>(); home && home->hasHomeButtonAction())
        home->OnClickHome();
}
