/*
 * Switches the blur behind the canvas between 0 and 1.
 */
#include "game/menus/MenuCanvas.h"

#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"

using namespace Engine;

ENGINE_TYPE(MenuCanvas)

void MenuCanvas::BlurBehind(bool isBlurred) {
    object().Find<Canvas>()->blurBehind = isBlurred ? 1.f : 0.f;
}
