#pragma once

#include "game/physics/ConstraintSpring.h"

namespace VerletPhysics {

/// A spring that also slows the particles' motion along their line.
class ConstraintSpringDamped : public ConstraintSpring {
public:
    ConstraintSpringDamped(Particle& first, Particle& second, double stiffness, double damping,
                           Acts acts = Acts::Always)
        : ConstraintSpring(first, second, stiffness, acts), damping(damping) {}

    void Satisfy(double dt) override {
        if (isActing()) CorrectAndDamp(dt);
    }

    double damping;  ///< share of the relative motion removed per second

private:
    /// First the spring corrects the way between the particles, then the damper removes a share of the motion
    /// that they have by then. Both act along one line, so they are added up and applied at once. A damper
    /// that would move them by next to nothing leaves them alone.
    void CorrectAndDamp(double dt) {
        const Vector2d way = delta();
        const double lengthSquared = way.lengthSquared();
        if (lengthSquared == 0) return;
        const double invLengthSquared = 1 / lengthSquared;
        const double spring = stiffness * dt;
        const double damper = damping * dt;
        const double oldWay = way.Dot(particle1->oldPosition - particle0->oldPosition);
        const Vector2d start0 = particle0->position;
        const Vector2d start1 = particle1->position;
        const Vector2d slowing = way * damper - way * (damper * oldWay) * invLengthSquared;
        const Vector2d way0 = way * (spring * (share0 - damper * invWeight0));
        const Vector2d way1 = way * (spring * (share1 - damper * invWeight1));
        particle0->position += way0 + slowing * invWeight0;
        particle1->position -= way1 + slowing * invWeight1;
        KeepApart(particle0->position, particle1->position, way0, way1, lengthSquared, invLengthSquared);

        const double corrected = spring * (1 - restLength * invLengthSquared * currentLength);
        const double damped = damper * (1 - corrected - oldWay * invLengthSquared);
        if (damped * damped * lengthSquared < 1e-16) {
            particle0->position = start0;
            particle1->position = start1;
            Correct(spring);
        }
    }
};

}  // namespace VerletPhysics
