#pragma once

#include "game/physics/IConstraint.h"
#include "game/physics/IForce.h"

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace VerletPhysics {

/// Point masses with the constraints that hold them together and the forces that push them. It owns them all.
///
/// The order in which things are solved decides how a bike rides, so it is fixed: particles in the order they
/// were added; constraints in the order they were added, the precise ones after all others; forces in the
/// order added.
class PhysicsObject {
public:
    /// An object that does not keep its velocity; give it a `damp` of its own.
    PhysicsObject() = default;
    /// The usual object, nearly without loss of velocity.
    explicit PhysicsObject(std::string name) : name(std::move(name)), damp(0.999999) {}
    virtual ~PhysicsObject();
    PhysicsObject(const PhysicsObject&) = delete;
    PhysicsObject& operator=(const PhysicsObject&) = delete;

    std::string name;
    double damp = 0;           ///< share of the velocity that a particle keeps in a substep
    Vector2d gravity{0, -20};  ///< given by the system that the object joins
    Vector2d velocity;         ///< of the origin particle over the last step, per second
    double angularVelocity = 0;

    // --- What it is made of

    Particle& AddParticle(const Particle& particle);
    Particle& AddParticle(const Vector2d& position, double particleWeight) {
        return AddParticle(Particle(position, particleWeight));
    }
    const std::vector<std::unique_ptr<Particle>>& particles() const { return ownParticles; }

    /// Makes a constraint and adds it: `object.Add<ConstraintStick>(a, b)`.
    template <class T, class... Arguments>
    T& Add(Arguments&&... arguments) {
        auto constraint = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& result = *constraint;
        AddConstraint(std::move(constraint));
        return result;
    }
    void AddConstraint(std::unique_ptr<IConstraint> constraint);
    /// Takes a constraint out; none when the object does not have it.
    std::unique_ptr<IConstraint> RemoveConstraint(const IConstraint& constraint);
    /// In the order in which they are solved.
    const std::vector<std::unique_ptr<IConstraint>>& constraints() const { return ownConstraints; }
    template <class T>
    T* FindConstraint() const {
        for (const auto& constraint : ownConstraints)
            if (T* found = dynamic_cast<T*>(constraint.get())) return found;
        return nullptr;
    }

    template <class T, class... Arguments>
    T& AddForce(Arguments&&... arguments) {
        auto force = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& result = *force;
        ownForces.push_back(std::move(force));
        return result;
    }
    void RemoveForce(const IForce& force);
    const std::vector<std::unique_ptr<IForce>>& forces() const { return ownForces; }

    /// Multiplies the stiffness of all springs, or the damping of all damped springs and plain dampers.
    void MultiplyConstraintStiffness(double factor);
    void MultiplyConstraintDamping(double factor);

    // --- Its place

    /// The two particles that tell where the object stands and how it is turned; either may be missing.
    void SetCoordinateFrameDefines(Particle* origin, Particle* orientation);
    Particle* originParticle = nullptr;
    Particle* orientationParticle = nullptr;

    Vector2d translation() const { return place; }  ///< of the origin particle after the last step
    double orientation() const { return turn; }     ///< radians, from the origin to the orientation particle
    double oldOrientation() const { return oldTurn; }  ///< one step earlier, less than half a turn away

    /// Both are brought up to date together when the centre of mass is read.
    virtual Vector2d centerOfMass();
    virtual double weight() const { return totalWeight; }

    // --- One step, in this order; a PhysicsSystem calls these

    void BeforePhysicsStep(double dt);
    void SetAccelerationOnAllParticles(const Vector2d& acceleration);
    virtual void ApplyForces();
    virtual void Integrate(double dt);
    void SatisfyConstraints(double dt);
    virtual void UpdateTransform();
    virtual void AfterPhysicsStep(double dt);

    /// A step of this object alone, outside of any system.
    void Update(double dt);

    /// Particles or constraints came or went since the system last looked.
    bool hasChanged = true;

protected:
    double totalWeight = 0;
    Vector2d place, oldPlace;
    double turn = 0, oldTurn = 0;

private:
    std::vector<std::unique_ptr<Particle>> ownParticles;
    std::vector<std::unique_ptr<IConstraint>> ownConstraints;
    std::vector<std::unique_ptr<IForce>> ownForces;
    ptrdiff_t preciseCount = 0;
    Vector2d cachedCenterOfMass;
    bool isCenterOfMassDirty = true;
};

}  // namespace VerletPhysics
