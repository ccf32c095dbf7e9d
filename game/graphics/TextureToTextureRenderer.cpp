/*
 * Draws a material on a temporary square in front of a temporary camera, stores the picture in the
 * given texture and removes both before it returns.
 */
#include "game/graphics/TextureToTextureRenderer.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"

using namespace Engine;

void TextureToTextureRenderer::Render(std::shared_ptr<Material> material, int width, int height,
                                      Texture& outTexture) {
    SceneObject& rig = SceneObject::Create("TextureToTextureRenderer");
    rig.transform.SetPosition({20, 10, 10});
    auto& plane = SceneObject::Create("Plane", &rig).Add<MeshRenderer>();
    plane.object().transform.SetLocalPosition({0, 0, 1});
    MeshData square;
    square.positions = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
    // The normals point back at the camera, which stands one unit in front of the square and looks
    // along z.
    square.normals.assign(4, {0, 0, -1});
    square.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    square.parts = {{0, 1, 2, 2, 3, 0}};
    plane.mesh = std::make_shared<Mesh>(std::move(square));
    plane.materials = {std::move(material)};

    auto& camera = rig.Add<Camera>();
    camera.root = rig;
    camera.isOrthographic = true;
    // Half the height of the view: it shows one unit, just as tall as the square. For 200 by 100
    // pixels it is two units wide, hence the scale of 2 below.
    camera.orthographicSize = 0.5f;
    camera.background = Camera::Background::Colour;
    camera.backgroundColour = Colour::transparent;
    // The square fills a view of any shape.
    plane.object().transform.SetLocalScale({static_cast<float>(width) / static_cast<float>(height), 1, 1});
    outTexture.Edit() = camera.TakePicture(width, height);
    rig.RemoveNow();
}
