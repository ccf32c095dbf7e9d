/*
 * Checks the way from marker objects in a scene to a Verlet physics model and back. Adding the
 * state machine to a root object compiles the markers below it, and the converter writes markers
 * under a builder from a finished physics system. Two further cases take single steps of that
 * path: the choice of a constraint for a stick, and the joining of two picked particles. Both
 * namespaces have a Wheel and a Particle, and the unqualified names mean the markers.
 */
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/Line.h"
#include "game/physics/VerletSceneObject.h"
#include "game/physics/Wheel.h"
#include "game/physics/builder/BuilderStateMachine.h"
#include "game/physics/builder/ICompilableModel.h"
#include "game/physics/builder/ModelConverter.h"
#include "game/physics/builder/Wheel.h"

#include <gtest/gtest.h>

using namespace VerletBuilder;
using Engine::SceneObject;
using VerletPhysics::Vector2d;

namespace {

class BuilderTest : public testing::Test {
protected:
    BuilderTest() {
        Engine::Log::SetCallback(
            [this](const Engine::Log::Entry& entry) { logged.push_back(entry.message); });
    }
    // The callback holds this, and logged is destroyed before application, so the callback must go
    // first or a message during teardown would reach a dead vector.
    ~BuilderTest() override { Engine::Log::SetCallback({}); }

    template <class T>
    static T& Mark(const char* name, float x, float y, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(name, parent);
        object.transform.SetPosition({x, y, 0});
        return object.Add<T>();
    }

    Engine::Application application;
    std::vector<std::string> logged;
};

// Looks for a part of the model, and counts its steps.
struct Helper : ICompilableModel {
    // The lookup goes by kind as well as by name: hand is a particle, so asking for a stick of
    // that name has to throw. The address is kept to compare it with the built model.
    void OnCompile(BuilderStateMachine& builder) override {
        found = &builder.FindPhysicsParticle("hand");
        EXPECT_THROW(builder.FindPhysicsStick("hand"), std::runtime_error);
    }
    void Tick(double) override { ++steps; }
    VerletPhysics::Particle* found = nullptr;
    int steps = 0;
};

}  // namespace

TEST_F(BuilderTest, BuildsAModelFromItsMarkers) {
    auto& ground = Mark<HeightMap>("ground", 0, 0);
    ground.heightData.assign(20, 0);
    SceneObject& root = SceneObject::Create("builder");
    auto& hand = Mark<Particle>("hand", 5, 2, &root);
    auto& wheel = Mark<Wheel>("wheel", 5, 1, &root);
    wheel.heightMaps = {&ground};
    auto& fork = SceneObject::Create("fork", &root).Add<Stick>();
    fork.Init(hand, wheel);
    wheel.driveStick = fork;
    auto& helper = SceneObject::Create("helper", &root).Add<Helper>();
    logged.clear();
    // Adding the component is enough to build, as the log is checked before a frame runs. Whole
    // lists are compared, so the order counts too: sticks come after the particles and wheels that
    // they join.
    root.Add<BuilderStateMachine>();
    EXPECT_EQ(logged,
              (std::vector<std::string>{"Created 1 heightmaps", "Created 1 particles", "Created 1 wheels",
                                        "Created 1 sticks", "Added Helper: Helper"}));

    application.RunFrame();
    // ground has no parent and is not counted here; helper is still read below and must outlive
    // the markers.
    EXPECT_EQ(root.children().size(), 1) << "the markers are gone";
    auto& component = *Engine::FindInScenes<VerletSceneObject>();
    const auto& objects = component.physicsSystem->physicsObjects();
    ASSERT_EQ(objects.size(), 2);
    EXPECT_EQ(objects[0]->particles()[0].get(), helper.found);
    EXPECT_EQ(helper.found->position, Vector2d(5, 2));
    const auto& built = dynamic_cast<const VerletPhysics::Wheel&>(*objects[1]);
    // The drive stick was given as a marker and must come out as the constraint made from it,
    // which sits in the other object, not in the wheel.
    EXPECT_EQ(built.driveStick, objects[0]->FindConstraint<VerletPhysics::ConstraintStick>());
    // One update makes one Tick and the frame above made none, or the count would not be exactly
    // 120.
    for (int i = 0; i < 120; ++i) component.UpdatePhysics(0);
    EXPECT_EQ(helper.steps, 120);
    EXPECT_NEAR(built.position().y, 1, 0.1) << "stands on the ground";
}

TEST_F(BuilderTest, ChoosesTheConstraintThatAStickStandsFor) {
    using namespace VerletPhysics;
    struct Case {
        bool pulls, pushes;
        double stiffness, damping;
        const std::type_info& type;
        Acts acts = Acts::Always;
    };
    // A stiffness of 10 without damping counts as rigid, while 9.99 already gives a spring.
    // Damping or a single direction needs the damped spring. A stick that neither pulls nor pushes
    // keeps its damping of 5, but its stiffness becomes 0.
    const Case cases[] = {
        {true, true, 10, 0, typeid(ConstraintStick)},
        {true, true, 9.99, 0, typeid(ConstraintSpring)},
        {true, true, 10, 0.1, typeid(ConstraintSpringDamped)},
        {true, false, 10, 0, typeid(ConstraintSpringDamped), Acts::WhenLonger},
        {false, true, 10, 0, typeid(ConstraintSpringDamped), Acts::WhenShorter},
        {false, false, 10, 5, typeid(ConstraintSpringDamped)},
    };
    PhysicsObject object;
    auto& from = Mark<VerletBuilder::Particle>("from", 0, 0);
    auto& to = Mark<VerletBuilder::Particle>("to", 1, 0);
    // The ends of the stick are found through these pointers, which are set by hand because no
    // build runs here.
    from.physicsParticle = &object.AddParticle({0, 0}, 1);
    to.physicsParticle = &object.AddParticle({1, 0}, 1);
    auto& stick = SceneObject::Create("stick").Add<Stick>();
    for (const Case& test : cases) {
        stick.Init(from, to);
        stick.pulling = test.pulls;
        stick.pushing = test.pushes;
        stick.stiffness = test.stiffness;
        stick.damping = test.damping;
        const ConstraintStick& made = CreatePhysicsStick(object, stick);
        // typeid of a reference to a polymorphic object gives its exact class, so a derived
        // constraint does not pass for its base.
        EXPECT_EQ(typeid(made), test.type);
        EXPECT_EQ(made.acts, test.acts);
        if (test.pulls || test.pushes) continue;
        EXPECT_EQ(static_cast<const ConstraintSpringDamped&>(made).stiffness, 0);
        EXPECT_EQ(static_cast<const ConstraintSpringDamped&>(made).damping, 5);
    }
}

TEST_F(BuilderTest, JoinsTwoSelectedParticles) {
    auto& builder = SceneObject::Create("builder").Add<BuilderStateMachine>();
    auto& first = Mark<Particle>("first", 0, 0);
    auto& second = Mark<Particle>("second", 1, 0);
    builder.OnSelectionChanged(&first.object());
    builder.state = BuilderStateMachine::State::StickPickFirst;
    // The builder and the empty selection are passed over, and first stays chosen until second
    // completes the stick. Selecting first once more must not add another stick.
    for (SceneObject* selected : {&first.object(), &builder.object(), static_cast<SceneObject*>(nullptr),
                                  &second.object(), &first.object()})
        builder.OnSelectionChanged(selected);
    ASSERT_EQ(builder.object().children().size(), 1);
    const auto& stick = *builder.object().FindChild("Stick 1")->Find<Stick>();
    EXPECT_EQ(stick.particle1, &first);
    EXPECT_EQ(stick.particle2, &second);
    EXPECT_FALSE(stick.isSpring() || stick.isDamper());
}

TEST_F(BuilderTest, TurnsAModelBackIntoMarkers) {
    auto& builder = SceneObject::Create("builder").Add<BuilderStateMachine>();
    VerletPhysics::PhysicsSystem system;
    auto& wheel = system.AddPhysicsObject(std::make_unique<VerletPhysics::Wheel>("wheel"));
    wheel.Init({3, 4}, 2, 0.5, 1);
    auto& body = system.AddPhysicsObject(std::make_unique<VerletPhysics::PhysicsObject>("body"));
    // The second end belongs to another object, so the converter has to match it with the wheel's
    // marker.
    body.Add<VerletPhysics::ConstraintSpringDamped>(body.AddParticle({1, 2}, 7), *wheel.center, 8, 9);
    ModelConverter(system).Convert(builder);

    const auto& marker = *builder.object().FindChild("wheel")->Find<Wheel>();
    EXPECT_EQ(marker.radius, 0.5);
    EXPECT_EQ(marker.weight, 2);
    EXPECT_EQ(marker.object().transform.position(), Engine::Vector3(3, 4, 0));
    const auto& stick = *builder.object().FindDescendant("Stick1")->Find<Stick>();
    EXPECT_EQ(stick.particle1->object().name, "Particle1");
    EXPECT_EQ(stick.particle2, &marker);
    EXPECT_EQ(stick.stiffness, 8);
    EXPECT_EQ(stick.damping, 9);

    const VerletPhysics::Line ground({0, 0}, {1, 0});
    wheel.Add<VerletPhysics::ConstraintCollisionWheel>(wheel, ground, 1, 1, 0);
    // A constraint that has no marker must stop the conversion with its type name, and
    // EXPECT_THROW would not look at that text.
    try {
        ModelConverter(system).Convert(builder);
        ADD_FAILURE() << "took a collision for a stick";
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "VerletPhysics::ConstraintCollisionWheel");
    }
}
