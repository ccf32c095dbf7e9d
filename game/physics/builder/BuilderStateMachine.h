#pragma once

#include "engine/core/SceneObject.h"
#include "game/physics/builder/Stick.h"

#include <string_view>

namespace VerletPhysics {
class PhysicsObject;
}

namespace VerletBuilder {

/// Builds a physics model from the markers in the scene as soon as it is created: particles, wheels, sticks
/// and ground. The markers are removed with the end of the frame; a new scene object steps the model.
class BuilderStateMachine : public Engine::Component {
public:
    enum class State { Idle, StickPickFirst, StickPickSecond };

    /// The first builder in the scene; none when there is none.
    static BuilderStateMachine* instance();

    void OnCreate() override;

    /// While sticks are picked: two particles selected one after the other get a stick.
    void OnSelectionChanged(Engine::SceneObject* selected);

    /// A part of the model by the name of its marker; for models in their OnCompile. Raises an exception when
    /// there is none.
    template <class T>
    T& FindModelPart(std::string_view name) const {
        T* found = nullptr;
        object().ForEach<T>(
            [&](T& part) {
                if (!found && part.object().name == name) found = &part;
            },
            true);
        if (!found) ReportMissing(name);
        return *found;
    }
    VerletPhysics::Particle& FindPhysicsParticle(std::string_view name) const;
    VerletPhysics::ConstraintStick& FindPhysicsStick(std::string_view name) const;

    /// The two particles that tell where the model stands and how it is turned.
    Engine::Ref<Particle> originParticle;
    Engine::Ref<Particle> orientationParticle;
    State state = State::Idle;

    ENGINE_DESCRIBE(BuilderStateMachine, (Engine::Component), originParticle, orientationParticle)

private:
    [[noreturn]] static void ReportMissing(std::string_view name);

    Engine::Ref<Particle> stickParticle1;
};

/// Adds the constraint that a stick marks, between its compiled particles.
VerletPhysics::ConstraintStick& CreatePhysicsStick(VerletPhysics::PhysicsObject& object, const Stick& stick);

}  // namespace VerletBuilder
