#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/Vector2d.h"

namespace VerletPhysics {

struct Particle;
class Wheel;
class ParticleWheel;

/// The bar of a start gate that holds both wheels of a bike. It turns about its foot: at 0 it lies on the
/// ground, pointing backwards; a wheel can push it up to its largest angle and no further.
class ConstraintStartGate : public IConstraint {
public:
    static constexpr double maxAngle = 0.8726646259971648;  ///< 50 degrees
    static constexpr double minAngle = 0;                   ///< here and below the gate is open

    ConstraintStartGate(const Vector2d& position, double length, double angle, Wheel& frontWheel,
                        ParticleWheel& rearWheel)
        : angle(angle), position(position), length(length), frontWheel(&frontWheel), rearWheel(&rearWheel) {}

    void BeforePhysicsStep(double dt) override;
    void Satisfy(double dt) override;

    void UpdateAngle(double desiredAngle) { angle = desiredAngle; }
    /// A wheel has touched the bar within the last step.
    bool isStuck() const { return stuckTimer > 0; }

    double angle;  ///< radians
    Vector2d position;
    double length;

private:
    /// The bar's side on which the wheels stand.
    struct Bar {
        Vector2d tip;
        Vector2d normal;
    };
    Bar BarAt(double barAngle) const;
    void Check(Particle& center, double radius);

    Wheel* frontWheel;
    ParticleWheel* rearWheel;
    double stuckTimer = 0;
};

}  // namespace VerletPhysics
