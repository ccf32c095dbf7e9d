/*
 * Sizes a camera's target texture to the pixels that the picture takes on the screen, and switches
 * that camera on in OnShow and off in OnHide.
 */
#include "engine/ui/CameraPicture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(CameraPicture)

void CameraPicture::OnShow() {
    keepsShape = false;
    colour = Colour::white;
    if (camera) camera->SetEnabled(true);
}

void CameraPicture::OnHide() {
    if (camera) camera->SetEnabled(false);
}

void CameraPicture::OnLateFrame() {
    const Canvas* canvas = object().FindInParents<Canvas>();
    if (!camera || !canvas) return;
    // The root's scale counts, because a nested canvas is not fitted to a view and its own scale
    // stays 1.
    const Vector2 wanted = rectangle().size() * canvas->root().scale();
    const int width = std::clamp(static_cast<int>(wanted.x), 1, 2048);
    const int height = std::clamp(static_cast<int>(wanted.y), 1, 2048);
    // The texture is made anew when the size changes; otherwise the camera goes on drawing into
    // the old one.
    if (!texture || texture->image().width() != width || texture->image().height() != height) {
        texture = std::make_shared<Texture>(Image(width, height, {0, 0, 0, 0}));
        texture->hasMipmaps = false;
    }
    camera->target = texture;
}

}  // namespace Engine
