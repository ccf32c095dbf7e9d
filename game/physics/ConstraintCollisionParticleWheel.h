#pragma once

#include "game/physics/ConstraintCollisionObject.h"

namespace VerletPhysics {

class ParticleWheel;

/// A soft wheel on the ground: every spoke that reaches into it pushes its rim particle back.
class ConstraintCollisionParticleWheel : public ConstraintCollisionObject {
public:
    ConstraintCollisionParticleWheel(ParticleWheel& wheel, const ICollisionStructure& structure,
                                     double elasticity, double friction);

    const IntersectionResult& GetLastCollision() const { return lastCollision; }
    /// Whether the last contact lies within the wheel's radius and a margin.
    bool HasContact(float margin) const;
    /// Degrees, from the wheel's centre to the last contact.
    float contactAngle() const;

    double stickToGroundForce = 0;  ///< pulls a wheel down that has just left the ground
    double sinkage = 0;             ///< how deep the wheel is shown in the ground

protected:
    const IntersectionResult* CheckCollisionsAndRespond(double dt) override;

private:
    void StickToGround(double dt);

    Particle* wheelCenter;
    double radius;
};

}  // namespace VerletPhysics
