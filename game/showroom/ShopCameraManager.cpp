/*
 * Moves the camera towards a pose worked out from the active view and the panels that cover the
 * screen. Choosing a view changes just these two, and OnFrame then goes a share of the remaining
 * way. Settle jumps there at once, as OnCreate does for the first view.
 */
#include "game/showroom/ShopCameraManager.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(ShopCameraManager)

void ShopCameraManager::OnCreate() {
    ShowPodiumBackground();
    Settle();
}

void ShopCameraManager::ShowBikePart(BikePartType type, const Panels& panels) {
    Show(NameOf(type), panels);
}

void ShopCameraManager::ShowGear(RiderGearType type, const Panels& panels) {
    Show(NameOf(type), panels);
}

void ShopCameraManager::Show(std::string_view name, const Panels& panels) {
    covered = panels;
    const auto found = std::ranges::find(views, name, &View::name);
    // A name without a view falls back to the first, so there must be at least one. The pointer
    // leads into the list, which must not grow or shrink while it is in use.
    active = found == views.end() ? &views.front() : &*found;
}

bool ShopCameraManager::isShowingPodium() const {
    return active->name == "Podium";
}

ShopCameraManager::Pose ShopCameraManager::goal() const {
    const Quaternion rotation =
        AngleAxis(active->angles.x, {0, 1, 0}) * AngleAxis(active->angles.y, {1, 0, 0});
    constexpr float freeHeight = 0.68f;  // between the bars above and below, as a share of the screen's
    const float aspect = camera->aspect();
    const float width = std::max(Canvas::leastSize.x, Canvas::leastSize.y * aspect);
    // With a width of 1600 and 400 covered on the left, 0.75 is free, and its middle lies at 0.25.
    const float freeWidth = 1 - (covered.left + covered.right) / width;
    const float middle = (covered.left - covered.right) / width;  // -1 at the left edge, 1 at the right one
    const float slope = std::tan(glm::radians(camera->fieldOfView / 2));
    // The tighter of height and width decides. At an aspect of 1.78 a free width of 0.75 counts as
    // 1.33, so 0.68 wins; a size of 2 and a slope of 0.5 then give about 2.94.
    const float distance = active->size / 2 / (slope * std::min(freeHeight, freeWidth * aspect));
    // Steps back by the distance, and sideways against the free middle, so that the target appears
    // there and not behind a panel.
    return {active->target - rotation * Vector3(middle * slope * aspect * distance, 0, distance), rotation};
}

bool ShopCameraManager::isLerpDone() const {
    // Compares places alone; the rotation may still be on its way.
    return glm::distance(camera->object().transform.localPosition(), goal().position) < 0.003f;
}

void ShopCameraManager::Settle() {
    Follow(1);
}

void ShopCameraManager::OnFrame() {
    Follow(shareOfWay());
}

float ShopCameraManager::shareOfWay() {
    constexpr double speed = 6;  // shares of the way in a second
    // A frame of 1/60 second goes a tenth of the way. One of 0.2 seconds would give 1.2, and the
    // limit of 1 keeps it from going past the goal.
    return static_cast<float>(std::min(Application::Current().clock.unscaledFrameTime * speed, 1.0));
}

void ShopCameraManager::Follow(float share) {
    // Worked out anew at each call, so a change of the window's shape is followed too.
    const auto [position, rotation] = goal();
    Transform& place = camera->object().transform;
    place.SetLocalPosition(Slerp(place.localPosition(), position, share));
    place.SetLocalRotation(Slerp(place.localRotation(), rotation, share));
}
