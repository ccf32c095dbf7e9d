#include "game/showroom/ShopCameraManager.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Type.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(ShopCameraManager)

void ShopCameraManager::OnCreate() {
    ShowPodiumBackground();
    Settle();
}

void ShopCameraManager::ShowBikePart(BikePartType type) {
    Show(NameOf(type));
}

void ShopCameraManager::ShowGear(RiderGearType type) {
    Show(NameOf(type));
}

void ShopCameraManager::Show(std::string_view name) {
    const auto found = std::ranges::find(views, name, &View::name);
    active = found == views.end() ? &views.front() : &*found;
}

bool ShopCameraManager::isShowingPodium() const {
    return active->name == "Podium";
}

ShopCameraManager::Pose ShopCameraManager::goal() const {
    const Quaternion rotation =
        AngleAxis(active->angles.x, {0, 1, 0}) * AngleAxis(active->angles.y, {1, 0, 0});
    const float halfWidth =
        active->distance * std::tan(glm::radians(camera->fieldOfView / 2)) * camera->aspect();
    return {active->target - rotation * Vector3(active->side * halfWidth, 0, active->distance), rotation};
}

bool ShopCameraManager::isLerpDone() const {
    return glm::distance(camera->object().transform.localPosition(), goal().position) < 0.003f;
}

void ShopCameraManager::Settle() {
    Follow(1);
}

void ShopCameraManager::OnFrame() {
    constexpr double speed = 6;  // shares of the way in a second
    Follow(static_cast<float>(std::min(Application::Current().clock.unscaledFrameTime * speed, 1.0)));
}

void ShopCameraManager::Follow(float share) {
    const auto [position, rotation] = goal();
    Transform& place = camera->object().transform;
    place.SetLocalPosition(Slerp(place.localPosition(), position, share));
    place.SetLocalRotation(Slerp(place.localRotation(), rotation, share));
}
