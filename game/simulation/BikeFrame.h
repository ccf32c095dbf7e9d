#pragma once

#include "game/physics/PhysicsObject.h"

#include <array>
#include <vector>

namespace VerletPhysics {
class ConstraintDamper;
class ConstraintHoleshotDevice;
class ConstraintSpringDamped;
class ConstraintStick;
}  // namespace VerletPhysics

struct BikePhysicsSettings;

/// The chassis of a bike with its fork, swing arm and suspension. The wheels are objects of their own; their
/// centres are the frame's axles.
class BikeFrame : public VerletPhysics::PhysicsObject {
public:
    /// The frame is drawn in units of its own around a position: xScale and yScale turn them into physics
    /// units.
    BikeFrame(const VerletPhysics::Vector2d& position, VerletPhysics::Particle& rearWheelCenter,
              VerletPhysics::Particle& frontWheelCenter, double xScale, double yScale, double frameWeight,
              double lengthFactor);

    void SetPhysicsSettings(const BikePhysicsSettings& settings);

    /// The rear axle has swung past the shock; the fork has folded.
    bool IsRearSuspensionBroken() const;
    bool IsFrontSuspensionBroken() const;
    /// Lets go of a wheel's suspension until the next Reset.
    void LoseRearWheel();
    void LoseFrontWheel();
    void Reset();

    VerletPhysics::Particle* footrest;
    VerletPhysics::Particle* handlebar;
    VerletPhysics::Particle* fork;
    VerletPhysics::Particle* forkHelper;
    VerletPhysics::Particle* rearDamperAttachment;  ///< where the swing arm turns
    VerletPhysics::Particle* rearDamperAnchor;      ///< the upper end of the shock
    VerletPhysics::Particle* rearAxle;
    VerletPhysics::Particle* frontAxle;

    VerletPhysics::ConstraintStick* rearDriveStick;   ///< the swing arm
    VerletPhysics::ConstraintStick* frontDriveStick;  ///< what brakes and drives the front wheel push against
    VerletPhysics::ConstraintSpringDamped* rearShock;
    VerletPhysics::ConstraintSpringDamped* frontForkSpring;
    VerletPhysics::ConstraintHoleshotDevice* holeshotDevice;

private:
    VerletPhysics::ConstraintDamper* forkHelpDamper;
    // How far the suspension can go: rear and front, pressed together and pulled apart.
    VerletPhysics::ConstraintSpringDamped* minDistFront;
    VerletPhysics::ConstraintSpringDamped* minDistRear;
    VerletPhysics::ConstraintSpringDamped* maxDistRear;
    double minDistFrontOriginalLength;
    double minDistRearOriginalLength;

    std::vector<VerletPhysics::IConstraint*> rearSuspensionSticks;
    std::vector<VerletPhysics::IConstraint*> frontSuspensionSticks;
    double initialDamp;
};
