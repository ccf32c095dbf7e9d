/*
 * Takes a square picture of the bike or the rider on the menu's stage and saves it as a PNG.
 * TakePhoto chooses who is shown, waits a moment, and lets Film borrow the stage's camera; both
 * put back what they changed once the picture is taken.
 */
#include "game/developer/scenes/HiResScreenShots.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/draw/Camera.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/TimeUtil.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"
#include "game/showroom/MenuBackground.h"

#include <array>

using namespace Engine;

namespace {

struct View {
    Vector3 target;
    float distance;              // metres
    std::array<float, 3> turns;  // degrees
};
constexpr View bikeView{{0, 0.62f, 0}, 4.9f, {0, -35, 145}};
constexpr View riderView{{0, 0.9f, 0}, 4.4f, {-62, -30, 118}};

Image Film(const MenuBackground& stage, const View& view, int side, int resolution) {
    const Camera& camera = *stage.shopCameraManager->camera;
    Transform& place = camera.object().transform;
    Transform& podium = stage.podiumRoot->transform;
    SceneObject& plate = *stage.podiumRoot->FindChild("Stage");
    const Vector3 position = place.localPosition();
    const Quaternion rotation = place.localRotation(), turned = podium.localRotation();

    // Tilts by 6 degrees first, then turns about the upright axis. A side other than 0, 1 or 2
    // throws, before anything on the stage has changed.
    const Quaternion direction =
        AngleAxis(view.turns.at(static_cast<size_t>(side)), {0, 1, 0}) * AngleAxis(6, {1, 0, 0});
    place.SetLocalRotation(direction);
    // Steps back from the target along the line of sight, so the target is in the middle: the
    // bike's side 0 gives about (0, 1.13, -4.87).
    place.SetLocalPosition(view.target - direction * Vector3(0, 0, view.distance));
    podium.SetLocalRotation({1, 0, 0, 0});
    plate.SetActive(false);
    Image photo = camera.TakePicture(resolution, resolution);
    plate.SetActive(true);
    podium.SetLocalRotation(turned);
    place.SetLocalRotation(rotation);
    place.SetLocalPosition(position);
    return photo;
}

}  // namespace

Promise<std::string> HiResScreenShots::TakePhoto(Subject subject, int side, int resolution) {
    const Ref<MenuBackground> stage = MenuBackground::current();
    if (!stage) throw std::runtime_error("No screen shows the bike and its rider");
    const std::string time =
        Utils::TimeUtil::ToLocalTimeZone(Application::Current().clock.utcNow()).ToText("yyyy-MM-dd_HH-mm-ss");
    const std::string name = "screenShot_" + std::to_string(resolution) + "p_" + time + ".png";
    const Utils::Path file = GamePaths::savePath().WithFileName(name);
    // The name is exact to a second, so another photo of the same resolution within it is refused
    // rather than written over the first.
    if (file.Exists())
        throw std::runtime_error(
            "Couldn't take photo. Wait a sec while the flash is charging up, then try again");

    const bool hadBike = stage->bike->object().isActive(), hadRider = stage->rider->object().isActive();
    const bool isBike = subject == Subject::Bike;
    stage->ShowBikeAndRider(isBike, !isBike);
    co_await Seconds(0.1);  // until the rider stands
    // The stage may have been removed during the wait, so it has to be checked again before use.
    if (!stage) throw std::runtime_error("The stage has gone");
    const std::string photo = Film(*stage, isBike ? bikeView : riderView, side, resolution).ToPng();
    stage->ShowBikeAndRider(hadBike, hadRider);
    file.WriteData(photo);
    Log::Info("Cliiiiik! Image saved as: " + name);
    co_return name;
}
