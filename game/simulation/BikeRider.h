#pragma once

#include "game/physics/PhysicsObject.h"

#include <array>
#include <vector>

namespace VerletPhysics {
class ConstraintDamper;
class ConstraintSpring;
class ConstraintSpringDamped;
}  // namespace VerletPhysics

class BikeFrame;

/// The rider: ten points who hold the handlebar, stand on the footrest and press against seat and tank. Six
/// springs, the benders, give him his posture.
class BikeRider : public VerletPhysics::PhysicsObject {
public:
    BikeRider(const VerletPhysics::Vector2d& position, double riderWeight, BikeFrame& frame, double xScale,
              double yScale);

    /// Bends him: x from -0.5 (back) to 0.5 (forward), y from -0.2 (sitting) to 0.2 (standing).
    void Lean(double xLean, double yLean);
    void Reset();

    void SetAssDamper(double damping);
    /// Moves weight between seat and shoulders, which together keep theirs: 31 shares of 42.
    void SetRelativeAssWeight(double relativeAssWeight);

    /// Lets go of the bike and is pushed off it.
    void ReleaseFeet();
    void Crash(double crashDamp);
    /// Lets go with all but the right hand.
    void OnViolentSpinning();

    /// From the seat to the shoulders, of length 1.
    VerletPhysics::Vector2d spineDirection() const;

    VerletPhysics::Particle* rightHand;
    VerletPhysics::Particle* leftHand;
    VerletPhysics::Particle* rightElbow;
    VerletPhysics::Particle* leftElbow;
    VerletPhysics::Particle* shoulder;
    VerletPhysics::Particle* ass;
    VerletPhysics::Particle* rightKnee;
    VerletPhysics::Particle* leftKnee;
    VerletPhysics::Particle* rightFoot;
    VerletPhysics::Particle* leftFoot;

private:
    static constexpr int numberOfBenders = 6;

    void LetGo();

    VerletPhysics::ConstraintSpringDamped* bailOutPusher;
    VerletPhysics::ConstraintDamper* assDamper;
    std::array<VerletPhysics::ConstraintSpringDamped*, numberOfBenders> benders;
    std::vector<VerletPhysics::IConstraint*> deactivateOnCrash;
    std::vector<VerletPhysics::ConstraintSpring*> footRestHolders;
    VerletPhysics::IConstraint* keepActiveOnViolentSpinning;
    double initialDamp;
    double fullWeight;
    double benderScale;  ///< the posture is given for a drawing scale of 0.03
};
