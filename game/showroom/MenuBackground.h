#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/economy/records/Equipment.h"
#include "game/showroom/ShopCameraManager.h"

#include <optional>
#include <vector>

class BikeControls;
class BikeGraphicsComposer;
class RiderEquipment;
class VictoryRider;
struct BikePart;
struct SkinVariation;

/// The stage of the menus, on which the player's bike and rider slowly turn. It exists as long as a screen
/// shows it, see PodiumRenderTexture, so it takes nothing from a race.
class MenuBackground : public Engine::Component {
public:
    using Equipment = ZarvoNet::Qrux::UserData::Equipment;
    using Panels = ShopCameraManager::Panels;

    /// None while no screen shows the stage.
    static MenuBackground* current();
    // Both may be called at any time.
    static MenuBackground& Load();
    static void Unload();

    Engine::Ref<ShopCameraManager> shopCameraManager;
    Engine::Ref<Engine::SceneObject> podiumRoot;  ///< what turns
    Engine::Ref<BikeGraphicsComposer> bike;
    Engine::Ref<BikeControls> bikeControls;
    Engine::Ref<RiderEquipment> rider;
    Engine::Ref<VictoryRider> stance;  ///< of the rider when he is not on his bike
    float podiumAngularVelocity = 10;  ///< degrees per second, when nobody turns it
    bool isAutoRotating = true;
    bool isDressed = false;  ///< until then nothing stands there: rider and bike come together

    /// Dresses rider and bike; nothing happens when they look like that already. The promise is resolved when
    /// both can be seen.
    Engine::Promise<> Show(const Equipment& equipment);
    /// The same with what a designer is working on.
    Engine::Promise<> Show(const SkinVariation& skin, bool isMale);
    Engine::Promise<> Show(std::vector<BikePart> parts);

    // What stands there, and where it is looked at from.
    void ShowPodiumBackground();
    void ShowBikePart(BikePartType type, const Panels& panels);
    void ShowGear(RiderGearType type, const Panels& panels);
    /// Leaves the camera where it is.
    void ShowBikeAndRider(bool isBikeShown, bool isRiderShown);

    /// The player has taken hold of the stage and turns it from now on, by so many degrees per second. What
    /// is looked at next is seen from its own side again.
    void SetVelocity(float velocity);
    bool isTurnedByPlayer() const;
    /// It stands as at first and turns by itself.
    void ResetRotationAndVelocity();

    void OnFrame() override;

    ENGINE_DESCRIBE(MenuBackground, (Engine::Component), shopCameraManager, podiumRoot, bike, bikeControls,
                    rider, stance, podiumAngularVelocity, isAutoRotating)

private:
    Engine::Promise<> Dress(Engine::Promise<> looks);
    void UpdateBikeAndRider();

    std::optional<Equipment> visualEquipment;
    bool hasBike = true, hasRider = true;
    Engine::Promise<> dressing = Engine::Promise<>::Resolved();

    struct Turning {
        const ShopCameraManager::View* view;  ///< that the player had before him
        float velocity;
    };
    std::optional<Turning> turning;
};
