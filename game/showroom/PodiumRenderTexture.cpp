#include "game/showroom/PodiumRenderTexture.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(PodiumRenderTexture)

namespace {

PerRun<std::vector<PodiumRenderTexture*>> shown;  // the last one has the stage

}  // namespace

void PodiumRenderTexture::OnShow() {
    shown->push_back(this);
    MenuBackground::Load().ResetRotationAndVelocity();
    MenuBackground::Load().ShowPodiumBackground();
    hasTurned = false;
}

void PodiumRenderTexture::OnHide() {
    std::erase(*shown, this);
    if (shown->empty()) MenuBackground::Unload();
}

void PodiumRenderTexture::OnFrame() {
    if (!hasTurned) return;
    // It follows the finger at once and comes to rest slowly.
    const float slowing = isDragging ? 10 : 1;
    const auto time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    velocity = Lerp(velocity, 0.0f, slowing * time);
    MenuBackground::Load().SetVelocity(-velocity);
}

Camera* PodiumRenderTexture::camera() {
    return shown->back() == this ? MenuBackground::Load().shopCameraManager->camera.get() : nullptr;
}

void PodiumRenderTexture::OnPotentialDrag(const PointerEvent&) {
    if (!isSwipeRotateActivated) return;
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
