#pragma once

#include "engine/draw/Camera.h"
#include "engine/math/Quaternion.h"
#include "game/economy/BikePartType.h"
#include "game/economy/RiderGearType.h"

/// Looks at the stage of the menus: at all of it, at a part of the bike or at a garment. What it looks at
/// fills the room that the panels of a screen leave free, whatever the screen's shape. It glides from one
/// view to the next.
class ShopCameraManager : public Engine::Component {
public:
    struct View {
        std::string name;  ///< of a BikePartType or a RiderGearType; "Podium" for all
        Engine::Vector3 target{0};
        float size = 2;             ///< metres around the target that are seen
        Engine::Vector2 angles{0};  ///< degrees to the side and down

        ENGINE_DESCRIBE(View, (), name, target, size, angles)
    };
    /// How much of the screen lies below panels, in canvas units from its sides.
    struct Panels {
        float left = 0, right = 0;
    };
    std::vector<View> views;
    Engine::Ref<Engine::Camera> camera;

    void ShowPodiumBackground() { Show("Podium", {}); }
    void ShowBikePart(BikePartType type, const Panels& panels);
    void ShowGear(RiderGearType type, const Panels& panels);

    const View& view() const { return *active; }
    /// Whether all is seen, not only a part.
    bool isShowingPodium() const;
    /// How much of the way to its view the camera goes in this frame.
    static float shareOfWay();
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
    void Show(std::string_view name, const Panels& panels);
    void Follow(float share);

    const View* active = nullptr;
    Panels covered;
};
