#pragma once

#include "engine/math/Bounds.h"
#include "game/physics/PhysicsSystem.h"

#include <array>

class BikeFrame;
class BikeRider;

namespace VerletPhysics {
class ConstraintCollisionObject;
class ConstraintCollisionParticles;
class ConstraintCollisionParticleWheel;
class ConstraintCollisionWheel;
class Force;
class ICollisionStructure;
class ParticleWheel;
class Quad;
class Wheel;
}  // namespace VerletPhysics

/// One racer's machine: a soft rear wheel, a rigid front wheel, the frame and the rider, with their contacts
/// with the ground. Units are those of the physics, see PhysicsScale.
///
/// It rides until the rider touches the ground, a wheel is lost or a push throws him off: then it is crashing,
/// and only a Reset lets it ride again.
class Bike : public VerletPhysics::PhysicsSystem {
public:
    static const VerletPhysics::Vector2d
        rearWheelRelativePosition;  ///< of the wheels' centres when it is built
    static const VerletPhysics::Vector2d frontWheelRelativePosition;
    static constexpr double rearWheelRadius = 25.5 * double{0.03f};
    static constexpr double frontWheelRadius = rearWheelRadius * 1.075;
    static double width();  ///< from the back of the rear wheel to the front of the front wheel

    /// Builds the bike at a position over the ground. The ground must outlive it, or be exchanged before it
    /// goes.
    Bike(const VerletPhysics::Vector2d& position, const VerletPhysics::ICollisionStructure& ground);
    ~Bike() override;

    void UpdatePhysics(double tpf) override;

    /// Puts the bike back as it was when its initial state was saved, moved to a position and turned
    /// (radians).
    void Reset(const VerletPhysics::Vector2d& atPosition, double angle = 0);
    void Crash();

    void SetCollisionStructure(const VerletPhysics::ICollisionStructure& ground);
    /// A solid box behind the finish, which only the wheels run into.
    void SetEndgateCollision(const VerletPhysics::Vector2d& topLeft,
                             const VerletPhysics::Vector2d& bottomRight);
    /// Pushes the bike forwards for one step; the strongest request of a step counts.
    void SetBoostMagnitude(double magnitude);
    /// Whether the wheels feel the ground.
    void SetCollisionActive(bool isActive);
    /// The box around all of it, rider included; flat.
    Engine::Bounds bounds() const;
    /// Moves the bike without changing its motion.
    void SetPositionFromRearWheel(const VerletPhysics::Vector2d& position);
    /// Lets go of a wheel's suspension, as happens by itself when it has been broken for a second or when
    /// the soft wheel has folded.
    void LoseRearWheel();
    void LoseFrontWheel();

    VerletPhysics::ParticleWheel* rearWheel;
    VerletPhysics::Wheel* frontWheel;
    BikeFrame* frame;
    BikeRider* rider;

    // Contacts with the ground; the frame's is active only in a crash.
    VerletPhysics::ConstraintCollisionParticles* riderCollision;
    VerletPhysics::ConstraintCollisionObject* frameCollision;
    VerletPhysics::ConstraintCollisionParticleWheel* rearWheelCollision;
    VerletPhysics::ConstraintCollisionWheel* frontWheelCollision;
    // Contacts with the box behind the finish; none until there is one.
    VerletPhysics::ConstraintCollisionWheel* frontWheelEndgateCollision = nullptr;
    VerletPhysics::ConstraintCollisionParticleWheel* rearWheelEndgateCollision = nullptr;

    // Off the ground for more than 0.2 s.
    bool isAirborne = false;
    bool isFrontWheelInAir = false;
    bool isRearWheelInAir = false;
    // Seconds. One of the first two is always 0.
    double airborneForTime = 0;
    double groundedForTime = 0;
    double frontWheelInAirForTime = 0;
    double rearWheelInAirForTime = 0;
    double timeSinceLastReset = 0;

    bool isCrashing = false;
    double timeSinceRiderCrash = 0;
    double riderBeenLayingStillForTime = 0;
    VerletPhysics::Vector2d crashPosition;  ///< the centre of mass when the bike crashed

    bool isWheelLost = false;
    double wheelLostForTime = 0;

    double airDragCoefficient = 0;
    bool forcesEnabled = true;  ///< boost and air drag act

private:
    void OnCollisionWithRider();
    void ApplyBoost();
    void ApplyAirDrag();
    void UpdateSuspensionDamage(double tpf);
    void UpdateCrash(double tpf);
    void UpdateContacts(double tpf);
    bool IsParticleNearGround(const VerletPhysics::Particle& particle, double howNear) const;

    const VerletPhysics::ICollisionStructure* structure;
    std::unique_ptr<VerletPhysics::Quad> endgate;
    std::array<VerletPhysics::Force*, 2> boostForces;
    std::array<VerletPhysics::Force*, 3> airDragForces;
    double boostMagnitude = 0;
    double rearSuspensionBeenBrokenFor = 0;  ///< seconds since the last reset, all times added up
    double frontSuspensionBeenBrokenFor = 0;
};
