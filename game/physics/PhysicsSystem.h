#pragma once

#include "game/physics/PhysicsObject.h"

#include <memory>
#include <vector>

namespace VerletPhysics {

/// Physics objects that move together, for a racer the two wheels, the frame and the rider. A step always
/// lasts 1/60 s and is made of 17 equal substeps. In each, every object in turn moves its particles and
/// solves its constraints, so the order of the objects is part of how they behave.
///
/// Most of a step goes by waiting: each constraint needs the places that the one before has worked out. So a
/// step takes them in another order, in which neighbours have no particle in common. Those that have one keep
/// their order, and the result is the same to the last bit.
class PhysicsSystem {
public:
    /// Gravity of new systems, in physics units per s² (9.82 m/s² downwards).
    static constexpr Vector2d defaultGravity{0, -22.66};

    static constexpr int substeps = 17;
    static constexpr double maximumTimeStep = 1.0 / 1020;  ///< length of a substep in seconds

    PhysicsSystem() : ownGravity(defaultGravity) {}
    virtual ~PhysicsSystem() = default;
    PhysicsSystem(const PhysicsSystem&) = delete;
    PhysicsSystem& operator=(const PhysicsSystem&) = delete;

    /// Adds an object behind the others and gives it the system's gravity.
    template <class T>
    T& AddPhysicsObject(std::unique_ptr<T> object) {
        T& result = *object;
        result.gravity = ownGravity;
        objects.push_back(std::move(object));
        plan.clear();
        return result;
    }
    bool RemovePhysicsObject(const PhysicsObject& object);
    const std::vector<std::unique_ptr<PhysicsObject>>& physicsObjects() const { return objects; }

    const Vector2d& gravity() const { return ownGravity; }
    void SetGravity(const Vector2d& gravity);

    /// One step of 1/60 s, whatever time is given.
    virtual void UpdatePhysics(double tpf);

    /// Copies of all particles, object by object.
    using ParticleState = std::vector<std::vector<Particle>>;
    ParticleState CopyParticles() const;
    void SetParticles(const ParticleState& state);

    /// Remembers all particles, and brings them back, moved to a place.
    void SaveInitialState() { initialParticleState = CopyParticles(); }
    void ResetToInitialState(const Vector2d& atPosition);
    /// Turns everything around a point, counter-clockwise; velocities keep their directions.
    void SetRotation(const Vector2d& aroundPosition, double angleRadians);
    /// One bare substep.
    void SatisfyConstraints();

    bool isPaused = false;
    /// The next step only moves the particles: after a jump they must not fight their constraints.
    bool noConstraintSatisfactionThisFrame = false;
    Vector2d centerOfMass;  ///< of all objects after the last step
    double weight = 1;      ///< sum of all weights after the last step

private:
    /// A part of a substep: to move the particles of an object, or to solve a constraint.
    struct Task {
        int depth;  ///< so many tasks have to be done before it, one after the other
        int order;  ///< tells apart equal depths: a stable sort would take memory in the middle of a race
        PhysicsObject* object;
        IConstraint* constraint;
    };
    bool isPlanCurrent() const;
    void MakePlan();

    Vector2d ownGravity;
    std::vector<std::unique_ptr<PhysicsObject>> objects;
    std::vector<Task> plan;
    ParticleState initialParticleState;
};

}  // namespace VerletPhysics
