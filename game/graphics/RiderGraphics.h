#pragma once

#include "engine/data/Describe.h"
#include "engine/motion/BodySolver.h"

class BikeGraphicsInGame;
class RiderEquipment;
class RiderHeadAim;
struct LevelData;
struct PlayerSnapshot;

/// Shows the rider as his racer's snapshot has him: his pelvis follows the physics, his hands stay on the
/// grips, his feet on the pegs, and his eyes on the track. Once in every fixed step, without smoothing, on
/// the plane z of his object.
class RiderGraphics : public Engine::Component {
public:
    /// From the point at which the physics has him sit to his pelvis, in metres along the bike's own axes.
    Engine::Vector3 positionOffset{0};
    /// How far his back leans in the physics, in degrees, when he stands as he was modelled.
    float rotationOffset = 0;

    /// The two offsets of a rider who leans as far as he can; the position is in the bike's plane.
    struct Stance {
        Engine::Vector2 position{0};
        float rotation = 0;

        ENGINE_DESCRIBE(Stance, (), position, rotation)
    };
    Stance rearStance, middleStance, frontStance;

    Engine::Ref<Engine::SceneObject> pelvis;
    Engine::Ref<Engine::SceneObject> leftHand;
    Engine::Ref<Engine::SceneObject> rightHand;
    Engine::Ref<Engine::SceneObject> leftFoot;
    Engine::Ref<Engine::SceneObject> rightFoot;
    Engine::Ref<RiderHeadAim> headAim;
    Engine::Ref<RiderEquipment> equipment;  ///< dresses him

    /// Call it once, while he and his bike are as they were modelled: from now on he holds on to what his
    /// hands and feet touch there.
    void Init(const LevelData& level, const BikeGraphicsInGame& bike);
    void UpdateGraphics(const PlayerSnapshot& snapshot);
    /// Blends both offsets between the three stances; rear, middle and front are the values for which they
    /// stand.
    void SetStance(float rear, float middle, float front, float value);

    ENGINE_DESCRIBE(RiderGraphics, (Engine::Component), positionOffset, rotationOffset, rearStance,
                    middleStance, frontStance, pelvis, leftHand, rightHand, leftFoot, rightFoot, headAim,
                    equipment)

private:
    const LevelData* levelData = nullptr;
    Engine::BodySolver body;
    Engine::Quaternion pelvisRotation;  ///< on the model
};
