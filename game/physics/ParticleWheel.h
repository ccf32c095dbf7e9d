#pragma once

#include "game/physics/PhysicsObject.h"

#include <array>

namespace VerletPhysics {

class Torque;

/// A soft wheel: a centre and a ring of particles on spokes, which bends where it meets the ground. Every rim
/// particle is driven about the centre; the brake ties the rim to a particle of the frame. Throttle and brake
/// are given anew before every step.
class ParticleWheel : public PhysicsObject {
public:
    static constexpr int numSpokes = 14;

    explicit ParticleWheel(std::string wheelName) : PhysicsObject(std::move(wheelName)) {}

    void Init(const Vector2d& position, double wheelWeight, double wheelRadius);
    /// The particle of the frame that the brake ties the rim to.
    void SetThrottleParticle(Particle& particle);
    void SetThrottleAmount(double amount);
    void SetBrake(double amount) { brakeAmount = amount * 0.001; }
    void Reset();

    const Vector2d& position() const { return center->position; }
    Vector2d centerOfMass() override { return center->position; }

    /// Whether the rim has folded over the centre. It never comes back from there, and the wheel whirls.
    bool isFolded() const;

    void ApplyForces() override;
    void Integrate(double dt) override;

    Particle* center = nullptr;
    std::array<Particle*, numSpokes> rim{};  ///< the rim; the first lies right of the centre, the rest
                                             ///< follow counter-clockwise
    double radius = 0;
    double rollingResistance = 0;  ///< share of the rim's motion around the centre that is lost in a substep
    /// Drives the wheel through the brake's springs instead of its torques.
    bool chaindrive = false;

private:
    class Brake;
    void DriveBySprings();
    void HoldRim();

    std::array<Torque*, numSpokes> throttlingForces{};
    Brake* brake = nullptr;  ///< none until there is a throttle particle
    double throttleAmount = 0;
    double brakeAmount = 0;
};

}  // namespace VerletPhysics
