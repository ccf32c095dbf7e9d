#pragma once

#include "engine/draw/Camera.h"
#include "engine/math/Quaternion.h"
#include "game/economy/BikePartType.h"
#include "game/economy/RiderGearType.h"

/// Looks at the stage of the menus: at all of it, at a part of the bike or at a garment. It glides from one
/// view to the next.
class ShopCameraManager : public Engine::Component {
public:
    struct View {
        std::string name;  ///< of a BikePartType or a RiderGearType; "Podium" for all
        Engine::Vector3 target{0};
        float distance = 5;         ///< metres from the target
        Engine::Vector2 angles{0};  ///< degrees to the side and down
        float side = 0;             ///< where it is seen: -1 at the left edge, 1 at the right one

        ENGINE_DESCRIBE(View, (), name, target, distance, angles, side)
    };
    std::vector<View> views;
    Engine::Ref<Engine::Camera> camera;

    void ShowPodiumBackground() { Show("Podium"); }
    void ShowBikePart(BikePartType type);
    void ShowGear(RiderGearType type);

    /// Whether all is seen, not only a part.
    bool isShowingPodium() const;
    /// Whether the camera has reached its view.
    bool isLerpDone() const;
    /// Goes there at once.
    void Settle();

    void OnCreate() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(ShopCameraManager, (Engine::Component), views, camera)

private:
    /// Where the camera stands on the stage.
    struct Pose {
        Engine::Vector3 position;
        Engine::Quaternion rotation;
    };
    Pose goal() const;
    void Show(std::string_view name);
    void Follow(float share);

    const View* active = nullptr;
};
