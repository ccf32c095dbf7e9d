#pragma once

#include "game/physics/VerletSceneObject.h"
#include "game/simulation/PlayerPhysicsSettings.h"
#include "game/simulation/TrackMaterials.h"

#include <memory>

class Bike;
class Brakes;
class EngineTorqueFunction;
class Gyro;
class LevelGround;
struct PhysicsInput;
struct PlayerSnapshot;

namespace VerletPhysics {
class CollisionHeightMap;
}

/// One racer's physics: the bike with its engine, brakes and lean controller, tuned by its parts, on the
/// ground of a level. The racer hands it the controls and steps it once in every fixed step.
class PlayerPhysics : public VerletBuilder::VerletSceneObject {
public:
    PlayerPhysics();
    ~PlayerPhysics() override;

    /// Builds the bike and lets it settle on the ground. Only the first call has an effect.
    void Init(const LevelGround& level, bool activateHoleshot);
    /// Another level, or the same one with other heights.
    void UpdateLevel(const LevelGround& level);

    /// The stats of the equipped parts, as shares from 0 to 1.
    void SetBikePartAttributes(const BikePartAttributes& attributes);
    /// Works out how the bike rides from its parts and hands it on.
    void SetSettings();

    void HandleInput(const PhysicsInput& input);
    void UpdatePhysics(double deltaTime) override;
    void UpdateTransform() override;
    /// Feels the surface under each wheel.
    void UpdateMaterial();
    /// Shows the bike as it is after a step: the controls and the physics, not what belongs to the race.
    void MakeSnapshot(float startLineX, PlayerSnapshot& snapshot);

    /// Puts the bike somewhere, turned by an angle in radians, and lets it settle. Positions are in physics
    /// units.
    void Respawn(const VerletPhysics::Vector2d& position, double angle = 0);
    void Restart(const VerletPhysics::Vector2d& position);
    void SetPositionFromRearWheel(const VerletPhysics::Vector2d& position, bool dontInterpolate);

    /// Degrees, counter-clockwise.
    float frameAngle() const;
    float riderAngle() const;

    /// Draws the forces on the bike in red, his right side in blue, and where the bike points and should
    /// point in white and yellow. The lines last until the next step.
    void DebugDraw() const;

    PlayerPhysicsSettings playerPhysicsSettings;
    TrackMaterials trackMaterials;

    Bike* bike = nullptr;
    std::unique_ptr<EngineTorqueFunction> engine;
    std::unique_ptr<Brakes> brakes;
    std::unique_ptr<Gyro> gyro;

    bool activateHoleshotOnRespawn = false;
    bool autoThrottling = false;            ///< drives without the throttle until it or the brake is pressed
    bool dontInterpolateThisFrame = false;  ///< the bike jumped

    ENGINE_DESCRIBE(PlayerPhysics, (Engine::Component), playerPhysicsSettings, trackMaterials)

private:
    void SetupBike();
    void SettleOnSlope();
    void BuildGround();
    void PlaceEndGate();
    void UpdateStickToGround(const PhysicsInput& input);
    double RearWheelFriction() const;
    void TakeBackStep(const VerletPhysics::Vector2d& oldCenterOfMass);

    const LevelGround* level = nullptr;
    std::shared_ptr<const VerletPhysics::CollisionHeightMap> ground;
    bool isInitialized = false;
    BikePartAttributes bikePartAttributes;
    BikePhysicsSettings settings;  ///< of the bike with its parts
    TrackMaterialSettings frontMaterialSettings;
    TrackMaterialSettings rearMaterialSettings;
    float prevFrameAngle = 0;  ///< at the last snapshot
    float prevRiderAngle = 0;
};
