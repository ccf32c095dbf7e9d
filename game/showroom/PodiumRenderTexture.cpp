/*
 * Lets several pictures share one stage by a list of those shown, whose last entry has the camera.
 * The first to show loads the stage, and the last to hide unloads it. Drags add to a speed, which
 * OnFrame lets fade and passes on to the stage.
 */
#include "game/showroom/PodiumRenderTexture.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Type.h"
#include "game/showroom/MenuBackground.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(PodiumRenderTexture)

namespace {

PerRun<std::vector<PodiumRenderTexture*>> shown;  // the last one has the stage

}  // namespace

void PodiumRenderTexture::OnShow() {
    shown->push_back(this);
    MenuBackground::Load().ShowPodiumBackground();
    MenuBackground::Load().shopCameraManager->camera->SetEnabled(false);  // another picture keeps what it has
    MenuBackground::Load().ResetRotationAndVelocity();
}

void PodiumRenderTexture::OnHide() {
    // Erased by value, since a picture below the last one may hide first.
    std::erase(*shown, this);
    if (shown->empty()) MenuBackground::Unload();
}

void PodiumRenderTexture::OnFrame() {
    MenuBackground& stage = MenuBackground::Load();
    if (shown->back() != this || !stage.isTurnedByPlayer()) return;
    // It follows the finger at once and comes to rest slowly.
    const double slowing = isDragging ? 10 : 1;
    const double frames = Application::Current().clock.unscaledFrameTime / Clock::fixedStep;
    // The power makes the fading independent of the frame rate: a frame as long as two fixed steps
    // multiplies by the factor twice.
    velocity *= static_cast<float>(std::pow(1 - slowing * Clock::fixedStep, frames));
    stage.SetVelocity(-velocity);
}

Camera* PodiumRenderTexture::camera() {
    // Without a camera a picture further down the list is not drawn anew.
    return shown->back() == this ? MenuBackground::Load().shopCameraManager->camera.get() : nullptr;
}

void PodiumRenderTexture::OnPotentialDrag(const PointerEvent&) {
    if (!isSwipeRotateActivated) return;
    velocity = 0;
    isDragging = true;
    // Even a speed of 0 marks the stage as held by the player, which OnFrame asks for before it
    // passes on any speed.
    MenuBackground::Load().SetVelocity(0);
}

void PodiumRenderTexture::OnDrag(const PointerEvent& event) {
    constexpr float speed = 0.92f;  // degrees per second, for each pixel
    if (!isSwipeRotateActivated) return;
    // Movements add up while OnFrame slows them: 50 pixels add 46 degrees per second.
    velocity += speed * event.movement.x;
}

void PodiumRenderTexture::OnEndDrag(const PointerEvent&) {
    isDragging = false;
}
