/*
 * Holds the stage in a scene of its own, which Load opens when needed and Unload closes. The Show
 * methods change what rider and bike wear, and those named after a view choose the camera and
 * which of the two are seen. Both ways end in UpdateBikeAndRider, which brings the objects in line
 * with the flags. OnFrame turns the podium by the player's hand, back to the front, or by itself.
 */
#include "game/showroom/MenuBackground.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"
#include "game/graphics/BikeControls.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"
#include "game/showroom/StagePicture.h"
#include "game/showroom/VictoryRider.h"

using namespace Engine;

ENGINE_TYPE(MenuBackground)

namespace {

constexpr std::string_view sceneName = "MenuBackground";
constexpr float parkedSteering = 0.5f;  // towards who looks at it

}  // namespace

MenuBackground* MenuBackground::current() {
    const Scene* scene = Scene::Find(sceneName);
    return scene ? scene->objects().front()->Find<MenuBackground>() : nullptr;
}

MenuBackground& MenuBackground::Load() {
    // An open stage is returned as it is, so callers can use Load as plain access without building
    // a second one.
    if (MenuBackground* loaded = current()) return *loaded;
    SceneObject& stage = StagePicture::Build("Menu/MenuBackground");
    stage.MoveTo(Scene::Open(sceneName));
    return *stage.Find<MenuBackground>();
}

void MenuBackground::Unload() {
    if (Scene* scene = Scene::Find(sceneName)) Scene::Close(*scene);
}

Promise<> MenuBackground::Show(const Equipment& equipment) {
    // An equal request gets the promise of the first, which may still be under way.
    if (visualEquipment == equipment) return dressing;
    visualEquipment = equipment;
    return Dress(AllSettled(std::vector{rider->SetEquipment(equipment.rider, RiderEquipment::Detail::Display),
                                        bike->Compose(equipment, BikeGraphicsComposer::Detail::Display)}));
}

Promise<> MenuBackground::Show(const SkinVariation& skin, bool isMale) {
    // Forgets the equipment, since the rider no longer wears it; else a later Show of the same
    // equipment would be taken for done.
    visualEquipment.reset();
    return Dress(rider->SetEquipment(skin, isMale));
}

Promise<> MenuBackground::Dress(Promise<> looks) {
    dressing = std::move(looks);
    dressing.Finally(*this, [this] {
        // Nothing here sets this back, so at a later change of dress rider and bike are not hidden
        // again.
        isDressed = true;
        UpdateBikeAndRider();
    });
    return dressing;
}

Promise<> MenuBackground::Show(std::vector<BikePart> parts) {
    visualEquipment.reset();
    return Dress(bike->Compose(std::move(parts)));
}

void MenuBackground::ShowPodiumBackground() {
    shopCameraManager->ShowPodiumBackground();
    ShowBikeAndRider(true, true);
}

void MenuBackground::ShowBikePart(BikePartType type, const Panels& panels) {
    shopCameraManager->ShowBikePart(type, panels);
    ShowBikeAndRider(true, false);
}

void MenuBackground::ShowGear(RiderGearType type, const Panels& panels) {
    shopCameraManager->ShowGear(type, panels);
    ShowBikeAndRider(false, true);
    // The stance is in use here because the bike was just hidden.
    stance->showsGloves = type == RiderGearType::Gloves;
}

void MenuBackground::ShowBikeAndRider(bool isBikeShown, bool isRiderShown) {
    hasBike = isBikeShown;
    hasRider = isRiderShown;
    UpdateBikeAndRider();
}

void MenuBackground::UpdateBikeAndRider() {
    const Vector3 onBike = bike->object().transform.localPosition();
    bike->object().SetActive(hasBike && isDressed);
    rider->object().SetActive(hasRider && isDressed);
    // With the bike he shares its place; alone he stands in the middle of the podium.
    rider->object().transform.SetLocalPosition(hasBike ? onBike : Vector3(0));
    // The stance must be off while he sits on the bike, as it is for a rider on his feet.
    stance->SetEnabled(!hasBike);
    // The bars are turned only on a bike without a rider; with him they point straight ahead.
    bikeControls->steering = hasRider ? 0 : parkedSteering;
}

void MenuBackground::SetVelocity(float velocity) {
    // The view is kept along with the speed, so the hold ends by itself when the camera goes to
    // another view.
    turning = {&shopCameraManager->view(), velocity};
}

bool MenuBackground::isTurnedByPlayer() const {
    return turning && turning->view == &shopCameraManager->view();
}

void MenuBackground::ResetRotationAndVelocity() {
    turning.reset();
    // This quaternion, with w first, is no rotation at all.
    podiumRoot->transform.SetLocalRotation(Quaternion(1, 0, 0, 0));
}

void MenuBackground::OnFrame() {
    const auto time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    Quaternion rotation = podiumRoot->transform.localRotation();
    const auto turn = [&](float velocity) { rotation = AngleAxis(velocity * time, {0, 1, 0}) * rotation; };
    // The order matters: the player's hand comes before all else, then a shop view eases back to
    // the front, and only the podium turns by itself. At 10 degrees per second a frame of 0.02
    // seconds turns it by 0.2 degrees.
    if (isTurnedByPlayer())
        turn(turning->velocity);
    else if (!shopCameraManager->isShowingPodium())
        rotation = Slerp(rotation, Quaternion(1, 0, 0, 0), ShopCameraManager::shareOfWay());
    else if (isAutoRotating)
        turn(podiumAngularVelocity);
    podiumRoot->transform.SetLocalRotation(rotation);
}
