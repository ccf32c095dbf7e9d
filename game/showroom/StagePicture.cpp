/*
 * Builds a stage from a template on a layer of its own and films it into a texture that the
 * picture shows. SetStage puts a new stage in place of the old one, and in each late frame the
 * picture asks camera() which camera to use, so a derived class can choose another. That camera
 * runs only while it has a texture to draw into.
 */
#include "game/showroom/StagePicture.h"

#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

using namespace Engine;

SceneObject& StagePicture::Build(const std::string& templateName) {
    SceneObject& stage = Resources::Load<Template>(templateName)->Instantiate();
    stage.SetLayer(Layers::Studio);
    Camera& camera = *stage.FindInChildren<Camera>();
    camera.layers = 1u << Layers::Studio;
    camera.root = stage;
    camera.SetEnabled(false);  // without a texture it would draw over the screen
    return stage;
}

void StagePicture::SetStage(const std::string& templateName) {
    RemoveStage();
    stage = Build(templateName);
}

void StagePicture::RemoveStage() {
    if (stage) stage->Remove();
    stage = nullptr;
}

Camera* StagePicture::camera() {
    return stage ? stage->FindInChildren<Camera>() : nullptr;
}

void StagePicture::OnLateFrame() {
    Camera* const filming = camera();
    // The size in canvas units times the scale of the canvas gives pixels: 300 by 200 units at a
    // scale of 1.5 need a texture of 450 by 300. A new texture is made only when these whole
    // numbers change.
    const Vector2 size = rectangle().size() * object().FindInParents<Canvas>()->root().scale();
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    if (!filming || width < 1 || height < 1) return;  // it may not be laid out yet
    if (!texture || texture->image().width() != width || texture->image().height() != height) {
        texture = std::make_shared<Texture>(Image(width, height, {0, 0, 0, 0}));
        texture->hasMipmaps = false;
    }
    filming->target = texture;
    filming->SetEnabled(true);
}

void StagePicture::OnHide() {
    // The next late frame switches the camera on again.
    if (Camera* const filming = camera()) filming->SetEnabled(false);
}
