#pragma once

#include "game/physics/ICollisionStructure.h"
#include "game/physics/IConstraint.h"
#include "game/physics/Particle.h"

#include <functional>
#include <vector>

namespace VerletPhysics {

class PhysicsObject;

/// Keeps the particles of an object out of something solid: they bounce off and are slowed by friction. The
/// base of all collisions.
class ConstraintCollisionObject : public IConstraintPrecise {
public:
    ConstraintCollisionObject(PhysicsObject& object, const ICollisionStructure& structure,
                              double elasticity = 1, double friction = 1)
        : physicsObject(&object),
          collisionStructure(&structure),
          elasticity(elasticity),
          friction(friction) {}

    void BeforePhysicsStep(double dt) override;
    void Satisfy(double dt) override;
    Involved involved() const override { return {{}, physicsObject}; }

    PhysicsObject* physicsObject;
    const ICollisionStructure* collisionStructure;  ///< the owner may exchange it at any time
    double elasticity;
    double friction;
    double materialFrictionFactor = 1;  ///< of the surface under the wheel

    IntersectionResult lastCollision;
    bool isInContact = false;     ///< found a contact since the last step began
    double timeSinceContact = 0;  ///< seconds since the last step with a contact
    /// Called in every substep with a contact. It may replace itself.
    std::function<void(const IntersectionResult&)> callOnCollision;

protected:
    /// Looks for contacts and answers them; the contact found, or none.
    virtual const IntersectionResult* CheckCollisionsAndRespond(double dt);
    /// Tests a particle's way from a point and lets it bounce off what it hits.
    bool CollideParticle(const Vector2d& start, Particle& particle, double dt) {
        if (!collisionStructure->IntersectSegment(start, particle.position, result)) return false;
        RespondHard(particle, dt);
        return true;
    }

private:
    void RespondHard(Particle& particle, double dt);

    IntersectionResult result;         ///< of the last test
    double precalculatedFriction = 1;  ///< friction on the surface of this step
};

/// The same for some particles of an object.
class ConstraintCollisionParticles : public ConstraintCollisionObject {
public:
    ConstraintCollisionParticles(PhysicsObject& object, std::vector<Particle*> particles,
                                 const ICollisionStructure& structure)
        : ConstraintCollisionObject(object, structure), particles(std::move(particles)) {}

    /// It is tested before all others.
    void AddParticle(Particle& particle) { particles.insert(particles.begin(), &particle); }
    bool RemoveParticle(const Particle& particle) { return std::erase(particles, &particle) > 0; }

protected:
    const IntersectionResult* CheckCollisionsAndRespond(double dt) override;

private:
    std::vector<Particle*> particles;
};

}  // namespace VerletPhysics
