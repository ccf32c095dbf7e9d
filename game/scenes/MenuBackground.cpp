/*
 * Keeps one stage with bike, rider and podium in a scene of its own. Load gives the stage that is
 * there or builds it, current finds it through the first object of that scene, and Unload closes
 * the scene. Show dresses bike and rider, while OnFrame turns the podium by the velocity set from
 * outside or else by its own.
 */
#include "game/scenes/MenuBackground.h"

#include "engine/core/Application.h"
#include "engine/core/Layers.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/math/Quaternion.h"
#include "game/graphics/BikeGraphicsComposer.h"
#include "game/graphics/RiderEquipment.h"
#include "game/scenes/ShopCameraManager.h"

using namespace Engine;

ENGINE_TYPE(MenuBackground)

namespace {

constexpr std::string_view sceneName = "MenuBackground";

}  // namespace

MenuBackground* MenuBackground::current() {
    const Scene* scene = Scene::Find(sceneName);
    return scene ? scene->objects().front()->Find<MenuBackground>() : nullptr;
}

MenuBackground& MenuBackground::Load() {
    if (MenuBackground* loaded = current()) return *loaded;
    SceneObject& stage = Resources::Load<Template>("Menu/MenuBackground")->Instantiate();
    stage.MoveTo(Scene::Open(sceneName));
    stage.SetLayer(Layers::Studio);  // only its own camera sees it
    auto& loaded = *stage.Find<MenuBackground>();
    Camera& camera = *loaded.shopCameraManager->camera;
    // The other half of the layer: the camera draws nothing but the studio.
    camera.layers = 1u << Layers::Studio;
    camera.root = stage;
    return loaded;
}

void MenuBackground::Unload() {
    if (Scene* scene = Scene::Find(sceneName)) Scene::Close(*scene);
}

Promise<> MenuBackground::Show(const Equipment& equipment) {
    // visualEquipment is set before the dressing ends, so a repeated call for the same equipment
    // gets the promise that is already under way or settled.
    if (visualEquipment == equipment) return dressing;
    visualEquipment = equipment;
    return dressing =
               AllSettled(std::vector{rider->SetEquipment(equipment.rider, RiderEquipment::Detail::Display),
                                      bike->Compose(equipment, BikeGraphicsComposer::Detail::Display)});
}

void MenuBackground::SetVelocity(float velocity) {
    overrideVelocity = velocity;
}

void MenuBackground::ResetRotationAndVelocity() {
    overrideVelocity.reset();
    podiumRoot->transform.SetLocalRotation(Quaternion(1, 0, 0, 0));
}

void MenuBackground::OnFrame() {
    const bool turnsByItself = isAutoRotating && shopCameraManager->isShowingPodium();
    // A velocity that was set wins even when it is 0, which holds the podium still until
    // ResetRotationAndVelocity clears it.
    const float velocity = overrideVelocity.value_or(turnsByItself ? podiumAngularVelocity : 0);
    const auto time = static_cast<float>(Application::Current().clock.unscaledFrameTime);
    podiumRoot->transform.SetLocalRotation(AngleAxis(velocity * time, {0, 1, 0}) *
                                           podiumRoot->transform.localRotation());
}
