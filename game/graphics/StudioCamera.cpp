/*
 * Sets up an orthographic camera that draws the studio layer once into a texture, and removes its
 * object when nobody else holds that texture.
 */
#include "game/graphics/StudioCamera.h"

using namespace Engine;

StudioCamera& StudioCamera::Film(SceneObject& object, std::shared_ptr<Texture> texture, float halfHeight) {
    object.SetLayer(Layers::Studio);
    auto& camera = object.Add<StudioCamera>();
    camera.root = object;
    camera.layers = 1u << Layers::Studio;
    camera.isOrthographic = true;
    camera.orthographicSize = halfHeight;
    camera.background = Background::Colour;
    camera.backgroundColour = Colour::transparent;
    camera.target = std::move(texture);
    camera.drawsOnce = true;
    return camera;
}

void StudioCamera::OnFrame() {
    // A count of one means that the camera's own reference is the last.
    if (target.use_count() == 1) object().Remove();
}
