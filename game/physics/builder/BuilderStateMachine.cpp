/*
 * Compiles the markers in the scenes into a physics system and hands it to a new scene object that
 * steps it. The order is fixed: grounds, then particles and wheels, then sticks, then the helper
 * models, as each stage follows pointers that an earlier one stored in the markers. Loose
 * particles and the sticks go into one body, while each wheel becomes an object of its own. Apart
 * from that, two selections in a row can create a new stick marker, with the state telling which
 * end is due.
 */
#include "game/physics/builder/BuilderStateMachine.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Type.h"
#include "engine/data/TypeName.h"
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/VerletSceneObject.h"
#include "game/physics/Wheel.h"
#include "game/physics/builder/ICompilableModel.h"
#include "game/physics/builder/Wheel.h"

#include <stdexcept>

using namespace VerletPhysics;

namespace VerletBuilder {
namespace {

constexpr double elasticity = 0.75;
constexpr double friction = 1;

// Keeps the ground that its objects stand on.
struct GroundedSystem : PhysicsSystem {
    // Constraints are handed the maps by plain reference. This share keeps a map alive even after
    // its marker has let go of it.
    std::vector<std::shared_ptr<CollisionHeightMap>> grounds;
};

template <class T>
std::vector<T*> AllInScenes() {
    // The markers are gathered before anything is done with them, so that callers can remove or
    // create scene objects without disturbing the walk through the scenes.
    std::vector<T*> all;
    Engine::ForEachInScenes<T>([&](T& marker) { all.push_back(&marker); });
    return all;
}

void LogCreated(size_t count, const char* what) {
    Engine::Log::Info("Created " + std::to_string(count) + " " + what);
}

void CompileWheel(VerletBuilder::Wheel& marker, PhysicsSystem& system) {
    auto& wheel = system.AddPhysicsObject(std::make_unique<VerletPhysics::Wheel>(marker.object().name));
    // The inertia factor is 1, so the inertia is the weight times the squared radius: 12 for a
    // weight of 3 and a radius of 2.
    wheel.Init(Vector2d(Engine::Vector2(marker.object().transform.position())), marker.weight, marker.radius,
               1);
    marker.physicsWheel = &wheel;
    marker.physicsParticle = wheel.center;
    // A wheel collides just with the grounds its marker lists, and empty entries are skipped.
    // CompileGrounds must have run, because the compiled map is dereferenced here.
    for (HeightMap* ground : marker.heightMaps)
        if (ground)
            wheel.Add<ConstraintCollisionWheel>(wheel, *ground->physicsHeightMap, elasticity, friction, 0);
}

void CompileGrounds(GroundedSystem& system) {
    for (HeightMap* marker : AllInScenes<HeightMap>()) {
        marker->physicsHeightMap = std::make_shared<CollisionHeightMap>(marker->heightData, Vector2d::one);
        system.grounds.push_back(marker->physicsHeightMap);
    }
    LogCreated(system.grounds.size(), "heightmaps");
}

void CompileParticles(PhysicsSystem& system, PhysicsObject& body) {
    size_t count = 0;
    for (Particle* marker : AllInScenes<Particle>()) {
        // Wheel markers are particles too and turn up in the same list, so they are sorted out by
        // their type.
        if (auto* wheel = dynamic_cast<Wheel*>(marker)) {
            CompileWheel(*wheel, system);
        } else {
            const Vector2d place(Engine::Vector2(marker->object().transform.position()));
            marker->physicsParticle = &body.AddParticle(place, marker->weight);
            marker->physicsParticle->name = marker->object().name;
            ++count;
        }
        // The marker stays usable until the end of the frame, which the sticks and the helper
        // models rely on to reach its compiled particle.
        marker->object().Remove();
    }
    LogCreated(count, "particles");
    // The common body is the first object and no wheel: a system of three objects has two wheels.
    LogCreated(system.physicsObjects().size() - 1, "wheels");
}

void CompileSticks(PhysicsObject& body) {
    size_t count = 0;
    for (Stick* marker : AllInScenes<Stick>()) {
        // Removal comes before the check, so a stick that lacks an end disappears as well, without
        // leaving a constraint.
        marker->object().Remove();
        if (!marker->particle1 || !marker->particle2) continue;
        marker->physicsStick = &CreatePhysicsStick(body, *marker);
        ++count;
    }
    // A drive stick can be linked only now that the sticks are compiled. Wheels without one keep a
    // null pointer, which makes them skip brake and reaction.
    for (Wheel* marker : AllInScenes<Wheel>())
        if (marker->driveStick) marker->physicsWheel->driveStick = marker->driveStick->physicsStick;
    LogCreated(count, "sticks");
}

}  // namespace

BuilderStateMachine* BuilderStateMachine::instance() {
    return Engine::FindInScenes<BuilderStateMachine>();
}

void BuilderStateMachine::OnCreate() {
    auto system = std::make_unique<GroundedSystem>();
    // It has to be added before the wheels, since the count of wheels takes the first object to be
    // this body.
    PhysicsObject& body = system->AddPhysicsObject(std::make_unique<PhysicsObject>());
    CompileGrounds(*system);
    CompileParticles(*system, body);
    // An origin or orientation that is not set is passed on as a null pointer.
    const auto compiled = [](Particle* marker) { return marker ? marker->physicsParticle : nullptr; };
    body.SetCoordinateFrameDefines(compiled(originParticle), compiled(orientationParticle));
    CompileSticks(body);
    // Unlike a wheel, the body collides with every ground found.
    for (const auto& ground : system->grounds)
        body.Add<ConstraintCollisionObject>(body, *ground, elasticity, friction);

    auto& component = Engine::SceneObject::Create("PhysicsObject").Add<VerletSceneObject>();
    // Only the ownership moves. The system stays at its address, so the pointers in the markers
    // remain valid for the models below.
    component.physicsSystem = std::move(system);
    // Just the direct children are searched for models. They are compiled in this order and later
    // ticked in the same one.
    for (const auto& child : object().children())
        for (const auto& part : child->components()) {
            auto* model = dynamic_cast<ICompilableModel*>(part.get());
            if (!model) continue;
            model->OnCompile(*this);
            component.compilableModels.push_back(model);
            Engine::Log::Info("Added Helper: " + Engine::ShortTypeName(typeid(*model)));
        }
}

ConstraintStick& CreatePhysicsStick(PhysicsObject& object, const Stick& stick) {
    VerletPhysics::Particle& first = *stick.particle1->physicsParticle;
    VerletPhysics::Particle& second = *stick.particle2->physicsParticle;
    // A stick that neither pulls nor pushes has no stiffness left and merely damps. Both its
    // particles must be compiled already, as their pointers are followed unchecked.
    if (!stick.pulling && !stick.pushing)
        return object.Add<ConstraintSpringDamped>(first, second, 0, stick.damping);
    // A stick that only pulls acts when stretched, and one that only pushes when compressed.
    if (!stick.pushing)
        return object.Add<ConstraintSpringDamped>(first, second, stick.stiffness, stick.damping,
                                                  Acts::WhenLonger);
    if (!stick.pulling)
        return object.Add<ConstraintSpringDamped>(first, second, stick.stiffness, stick.damping,
                                                  Acts::WhenShorter);
    // The damper is asked about first because it takes the stiffness along; the plain spring below
    // would drop the damping. What is neither becomes a plain stick.
    if (stick.isDamper())
        return object.Add<ConstraintSpringDamped>(first, second, stick.stiffness, stick.damping);
    if (stick.isSpring()) return object.Add<ConstraintSpring>(first, second, stick.stiffness);
    return object.Add<ConstraintStick>(first, second);
}

void BuilderStateMachine::OnSelectionChanged(Engine::SceneObject* selected) {
    Particle* particle = selected ? selected->Find<Particle>() : nullptr;
    // Selecting something that is no particle keeps the state, so the pick can go on afterwards.
    if (state == State::Idle || !particle) return;
    if (state == State::StickPickFirst) {
        stickParticle1 = particle;
        Engine::Log::Info("particle 1: " + selected->name);
        state = State::StickPickSecond;
        return;
    }
    Engine::Log::Info("particle 2: " + selected->name);
    // One stick ends the picking; the state has to be set again for the next.
    state = State::Idle;
    // The number counts the sticks in the scenes: with three there, the new one is "Stick 4".
    const std::string name = "Stick " + std::to_string(AllInScenes<Stick>().size() + 1);
    Engine::SceneObject::Create(name, &object()).Add<Stick>().Init(*stickParticle1, *particle);
}

VerletPhysics::Particle& BuilderStateMachine::FindPhysicsParticle(std::string_view name) const {
    // The marker is looked up below the builder and must have been compiled. An unknown name
    // raises an exception before anything is dereferenced.
    return *FindModelPart<Particle>(name).physicsParticle;
}

ConstraintStick& BuilderStateMachine::FindPhysicsStick(std::string_view name) const {
    return *FindModelPart<Stick>(name).physicsStick;
}

void BuilderStateMachine::ReportMissing(std::string_view name) {
    throw std::runtime_error("Could not find model part (" + std::string(name) + ")");
}

ENGINE_TYPE(BuilderStateMachine, Stick, HeightMap)

}  // namespace VerletBuilder
