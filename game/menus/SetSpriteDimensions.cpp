/*
 * Gives a picture's rectangle the pixel size of its texture, once on creation and again at a call
 * of SetDimensions(); without a picture or a texture the size stays as it was.
 */
#include "game/menus/SetSpriteDimensions.h"

#include "engine/data/Type.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Rectangle.h"

using namespace Engine;

ENGINE_TYPE(SetSpriteDimensions)

void SetSpriteDimensions::SetDimensions() {
    const Picture* picture = object().Find<Picture>();
    if (!picture || !picture->texture) return;
    const Image& image = picture->texture->image();
    picture->rectangle().SetSize({image.width(), image.height()});
}
