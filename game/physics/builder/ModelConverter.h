#pragma once

namespace VerletPhysics {
class PhysicsSystem;
}

namespace VerletBuilder {

class BuilderStateMachine;

/// Turns a physics system back into markers below a builder. The system may hold particles, rigid wheels and
/// sticks; anything else raises an exception that names its class.
class ModelConverter {
public:
    explicit ModelConverter(const VerletPhysics::PhysicsSystem& physicsSystem) : system(&physicsSystem) {}
    void Convert(BuilderStateMachine& builder) const;

private:
    const VerletPhysics::PhysicsSystem* system;
};

}  // namespace VerletBuilder
