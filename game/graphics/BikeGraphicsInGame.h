#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

class BikeGraphicsComposer;
class BikeParticlesController;
struct LevelData;
struct PlayerSnapshot;

/// Shows a bike as a racer's snapshot has it: its frame, its wheels, its fork and its swing arm. It poses
/// them once in every fixed step, without smoothing, on the plane z of the object above its own.
class BikeGraphicsInGame : public Engine::Component {
public:
    /// Where the wheels' hubs stand on the model when their springs are pulled apart and pressed together.
    struct HubLimits {
        Engine::Vector3 frontLower{0};
        Engine::Vector3 frontUpper{0};
        Engine::Vector3 rearLower{0};
        Engine::Vector3 rearUpper{0};

        ENGINE_DESCRIBE(HubLimits, (), frontLower, frontUpper, rearLower, rearUpper)
    };
    HubLimits hubLimits;

    Engine::Ref<Engine::SceneObject>
        root;  ///< of the model; its place is where the model stands on the frame
    Engine::Ref<Engine::SceneObject> frame;
    Engine::Ref<Engine::SceneObject> handlebar;
    Engine::Ref<Engine::SceneObject> frontWheel;
    Engine::Ref<Engine::SceneObject> rearWheel;
    Engine::Ref<Engine::SceneObject> frontSuspension;  ///< the sliding part of the fork, from the hub up
    Engine::Ref<Engine::SceneObject> rearSuspension;   ///< the swing arm

    Engine::Ref<BikeGraphicsComposer> composer;                    ///< dresses it
    Engine::Ref<BikeParticlesController> bikeParticlesController;  ///< none where no dust is wanted

    void Init(const LevelData& level) { levelData = &level; }
    void UpdateGraphics(const PlayerSnapshot& snapshot);

    /// How far a wheel is pressed up: 0 at the lower limit, 1 at the upper one, less and more beyond them.
    static float GetSuspension(const Engine::Vector3& lower, const Engine::Vector3& upper,
                               const Engine::Vector3& wheel);

    ENGINE_DESCRIBE(BikeGraphicsInGame, (Engine::Component), hubLimits, root, frame, handlebar, frontWheel,
                    rearWheel, frontSuspension, rearSuspension, composer, bikeParticlesController)

private:
    const LevelData* levelData = nullptr;
};
