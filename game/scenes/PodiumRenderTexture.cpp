/*
 * Shows the menu stage as a picture and lets a swipe turn it. Each shown instance joins a list;
 * the last one makes the stage's camera draw into its texture, and when it hides, the one before
 * takes over at its next late frame. The stage is loaded when an instance appears and unloaded
 * when the list is empty.
 */
#include "game/scenes/PodiumRenderTexture.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/scenes/MenuBackground.h"
#include "game/scenes/ShopCameraManager.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(PodiumRenderTexture)

namespace {

PerRun<std::vector<PodiumRenderTexture*>> shown;  // the last one has the stage

}  // namespace

void PodiumRenderTexture::OnShow() {
    shown->push_back(this);
    MenuBackground::Load().ResetRotationAndVelocity();
    hasTurned = false;
}

void PodiumRenderTexture::OnHide() {
    std::erase(*shown, this);
    if (shown->empty()) MenuBackground::Unload();
}

void PodiumRenderTexture::OnFrame() {
    // Until the first touch the podium may turn by itself; a call of SetVelocity, even with 0,
    // would put an end to that.
    if (!hasTurned) return;
    // It follows the finger at once and comes to rest slowly.
    const float slowing = isDragging ? 10 : 1;
    const auto time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    // At 60 frames a second a drag loses a sixth of the velocity per frame, and coasting a
    // sixtieth.
    velocity = Lerp(velocity, 0.0f, slowing * time);
    MenuBackground::Load().SetVelocity(-velocity);
}

void PodiumRenderTexture::OnLateFrame() {
    if (shown->back() == this) FitTexture();
}

void PodiumRenderTexture::FitTexture() {
    const Canvas* canvas = object().FindInParents<Canvas>();
    const Vector2 size = rectangle().size() * (canvas ? canvas->root().scale() : 1);
    const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    if (width < 1 || height < 1) return;  // not laid out yet
    // The texture is kept as long as its size in pixels fits, so that not every frame makes a new
    // one.
    if (!texture || texture->image().width() != width || texture->image().height() != height) {
        texture = std::make_shared<Texture>(Image(width, height, {0, 0, 0, 0}));
        texture->hasMipmaps = false;
    }
    MenuBackground::Load().shopCameraManager->camera->target = texture;
}

void PodiumRenderTexture::OnPotentialDrag(const PointerEvent&) {
    if (!isSwipeRotateActivated) return;
    // A touch ends the coasting at once, before the finger moves.
    velocity = 0;
    isDragging = hasTurned = true;
}

void PodiumRenderTexture::OnDrag(const PointerEvent& event) {
    constexpr float speed = 55;  // degrees per second, for each pixel in a second
    if (!isSwipeRotateActivated) return;
    velocity += speed * event.movement.x * static_cast<float>(Application::Current().clock.unscaledFrameTime);
}

void PodiumRenderTexture::OnEndDrag(const PointerEvent&) {
    isDragging = false;
}
