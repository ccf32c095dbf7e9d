#pragma once

#include "game/physics/ConstraintCollisionObject.h"

namespace VerletPhysics {

class Wheel;

/// A rigid wheel on the ground: pushes it out and turns the sliding of its rim into spin and drive.
class ConstraintCollisionWheel : public ConstraintCollisionObject {
public:
    ConstraintCollisionWheel(Wheel& wheel, const ICollisionStructure& structure, double elasticity,
                             double friction, double rollingResistance);

    const IntersectionResult& GetLastCollision() const { return lastCollision; }
    /// Whether the last contact lies within the wheel's radius and a margin.
    bool HasContact(float margin) const;
    /// Degrees, from the wheel's centre to the last contact.
    float contactAngle() const;
    bool IsStickToGround() const { return stickToGroundForce > 0.01; }

    double rollingResistance;
    double stickToGroundForce = 0;  ///< pulls a wheel down that has just left the ground
    double sinkage = 0;             ///< how deep the wheel is shown in the ground

protected:
    const IntersectionResult* CheckCollisionsAndRespond(double dt) override;

private:
    void Respond(IntersectionResult& result, double dt);
    void StickToGround(double dt);

    Wheel* wheel;
};

}  // namespace VerletPhysics
