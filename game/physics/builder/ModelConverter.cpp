/*
 * Turns a physics system back into markers below a builder, the reverse of what the builder does.
 * A first pass makes a scene object for each body and markers for its particles, and notes which
 * marker stands for which particle. A second pass uses these notes to tie stick markers to their
 * ends. The physics system itself is only read.
 */
#include "game/physics/builder/ModelConverter.h"

#include "engine/core/Log.h"
#include "engine/data/TypeName.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/PhysicsSystem.h"
#include "game/physics/Wheel.h"
#include "game/physics/builder/BuilderStateMachine.h"
#include "game/physics/builder/Wheel.h"

#include <map>
#include <stdexcept>

using namespace VerletPhysics;

namespace VerletBuilder {

void ModelConverter::Convert(BuilderStateMachine& builder) const {
    // The key is the particle's address, so particles with equal names or places stay apart.
    std::map<const VerletPhysics::Particle*, Particle*> markers;
    std::vector<Engine::SceneObject*> parents;
    int unnamed = 0;
    const auto nameOr = [&](const std::string& name, const char* kind) {
        // Only nameless parts advance the number: the first two become Particle1 and Particle2,
        // whatever body they are in.
        return name.empty() ? kind + std::to_string(++unnamed) : name;
    };
    const auto mark = [&](Particle& marker, const VerletPhysics::Particle& particle) {
        marker.weight = particle.weight;
        marker.object().transform.SetPosition({Engine::Vector2(particle.position), 0});
        markers[&particle] = &marker;
    };

    for (const auto& body : system->physicsObjects()) {
        auto& parent = Engine::SceneObject::Create(body->name, &builder.object());
        parents.push_back(&parent);
        Engine::Log::Info("Creating object: " + body->name + " (" + parent.name + ")");
        // A wheel has its marker on the body's own scene object, with no child for the particle.
        if (const auto* wheel = dynamic_cast<const VerletPhysics::Wheel*>(body.get())) {
            auto& marker = parent.Add<Wheel>();
            marker.radius = wheel->radius;
            mark(marker, *wheel->center);
            continue;
        }
        for (const auto& particle : body->particles())
            mark(Engine::SceneObject::Create(nameOr(particle->name, "Particle"), &parent).Add<Particle>(),
                 *particle);
    }

    // Sticks are numbered from 1 again.
    unnamed = 0;
    // This waits for the markers of all bodies, since a stick may end at a particle of another
    // body. Each parent has the same index as its body.
    for (size_t i = 0; i < parents.size(); ++i) {
        for (const auto& owned : system->physicsObjects()[i]->constraints()) {
            const IConstraint& constraint = *owned;
            const auto* stick = dynamic_cast<const ConstraintStick*>(&constraint);
            // A constraint that is no stick has no marker to become, so the conversion stops with
            // its type's name. What was created by then stays in the scene.
            if (!stick) throw std::runtime_error(Engine::TypeName(typeid(constraint)));
            auto& marker = Engine::SceneObject::Create(nameOr(stick->name, "Stick"), parents[i]).Add<Stick>();
            marker.Init(*markers.at(stick->particle0), *markers.at(stick->particle1));
            // The two tests are independent, so a constraint that passes both keeps its stiffness
            // and its damping.
            if (const auto* spring = dynamic_cast<const ConstraintSpring*>(stick))
                marker.stiffness = spring->stiffness;
            if (const auto* damped = dynamic_cast<const ConstraintSpringDamped*>(stick))
                marker.damping = damped->damping;
        }
    }
}

}  // namespace VerletBuilder
