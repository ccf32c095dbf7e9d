/*
 * Lets ragdolls of a rider and a bike fall onto a flat slab and checks that they take over the
 * pose of the model they replace, fly on with the speed they are given, come to rest above the
 * ground and look right in between. The fixture lays the ground before each test, and the tests
 * take their ragdolls from templates. The two tumbling tests depend on an order: the rig is
 * copied, then the throw sets the velocities, then time runs.
 */
#include "engine/bodies/BodyWorld.h"
#include "engine/bodies/BoxCollider.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/Model.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "engine/math/Scalar.h"
#include "game/graphics/RagdollBike.h"
#include "game/graphics/RagdollRider.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class RagdollTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject& ground = SceneObject::Create("ground");
        // The box is 2 high and its centre lies at -1, so its top is at height 0, which ExpectRest
        // takes for the surface.
        ground.transform.SetPosition({0, -1, 0});
        ground.Add<BoxCollider>().size = {400, 2, 40};
    }

    template <class T>
    T& Make(const char* path) {
        // The template has to hold a T, because the result of Find is used without a check.
        return *Resources::Load<Template>(path)->Instantiate().Find<T>();
    }

    /// The model that a ragdoll stands in for, somewhere in the air.
    SceneObject& MakeGraphics(const char* model) {
        SceneObject& graphics = SceneObject::Create(model);
        Resources::Load<Model>(model)->Instantiate(graphics);
        // Moved and turned, so that a ragdoll that merely keeps its own pose cannot pass
        // ExpectSamePose.
        graphics.transform.SetPosition({3, 1, 0});
        graphics.transform.SetRotation(AngleAxis(50, {0, 0, 1}));
        return graphics;
    }

    // Keeps the order in which ForEach visits the bodies. The rider's test treats the first one as
    // the body that the others are compared with.
    static std::vector<RigidBody*> BodiesOf(const Component& ragdoll) {
        std::vector<RigidBody*> bodies;
        ragdoll.object().ForEach<RigidBody>([&](RigidBody& body) { bodies.push_back(&body); });
        return bodies;
    }

    // Compares places in the world, then goes down by name. A child without a namesake is skipped
    // together with what hangs below it.
    static void ExpectSamePose(const SceneObject& ragdoll, const SceneObject& graphics) {
        EXPECT_LT(glm::length(ragdoll.transform.position() - graphics.transform.position()), 1e-3f)
            << ragdoll.name;
        EXPECT_LT(AngleBetween(ragdoll.transform.rotation(), graphics.transform.rotation()), 0.1f)
            << ragdoll.name;
        for (const auto& child : ragdoll.children())
            if (const SceneObject* namesake = graphics.FindChild(child->name))
                ExpectSamePose(*child, *namesake);
    }

    /// Until nothing moves any more, for 15 seconds at most.
    void ExpectRest(const std::vector<RigidBody*>& bodies) {
        application.RunFor(15);
        for (const RigidBody* body : bodies) {
            // Compared with exactly zero, so a body that still creeps fails.
            EXPECT_EQ(body->velocity, Vector3(0)) << body->object().name << " still moves";
            EXPECT_GT(body->object().transform.position().y, 0)
                << body->object().name << " lies in the ground";
        }
    }

    // As a member it exists before SetUp creates the ground, and it outlives the body of the test.
    Application application;
};

}  // namespace

TEST_F(RagdollTest, ARiderTumblesOnFromHisPoseAndComesToRest) {
    SceneObject& graphics = MakeGraphics("Rider");
    // One joint is set by hand, so CopyRig has to copy the pose as it is now and not the one the
    // model came with.
    graphics.FindDescendant("forearm.L")->transform.SetLocalRotation(Quaternion(1, 0, 0, 0));
    auto& ragdoll = Make<RagdollRider>("Player/RagdollRider");
    const std::vector<RigidBody*> bodies = BodiesOf(ragdoll);
    ASSERT_EQ(bodies.size(), 16u);
    std::vector<float> lengths;  // of the bones
    // Taken before the rig is copied and thrown, as the measure for the joints at the end.
    for (const RigidBody* body : bodies)
        lengths.push_back(glm::length(body->object().transform.localPosition()));

    ragdoll.CopyRig(*graphics.FindDescendant("pelvis"));
    ExpectSamePose(*ragdoll.pelvis, *graphics.FindDescendant("pelvis"));
    ragdoll.ThrowRider({40, -5, 0});
    for (const RigidBody* body : bodies) {
        // A body may differ from the throw by up to the length of (7, 7, 3), which is the root of
        // 107 or about 10.3.
        EXPECT_LE(glm::length(body->velocity - Vector3(40, -5, 0)), glm::length(Vector3(7, 7, 3)));
        // The first body must move at all, and each other one must differ from it, or the rider
        // would fly as a stiff block.
        EXPECT_NE(body->velocity, bodies.front() == body ? Vector3(0) : bodies.front()->velocity);
    }
    const float start = ragdoll.centerOfMass().x;
    ExpectRest(bodies);
    EXPECT_GT(ragdoll.centerOfMass().x, start + 5);
    // The first body is left out. For the others the distance to the parent must have survived the
    // tumble.
    for (size_t i = 1; i < bodies.size(); ++i)
        EXPECT_NEAR(glm::length(bodies[i]->object().transform.localPosition()), lengths[i], 0.02f)
            << bodies[i]->object().name << " hangs loose";
}

TEST_F(RagdollTest, ABikeTumblesInOnePieceAndReportsTheGround) {
    SceneObject& graphics = MakeGraphics("Bike");
    auto& ragdoll = Make<RagdollBike>("Player/RagdollBike");
    ragdoll.CopyRig(graphics);
    ExpectSamePose(ragdoll.object(), graphics);
    ragdoll.ThrowBike({20, 3, 0});
    const std::vector<RigidBody*> bodies = BodiesOf(ragdoll);
    ASSERT_EQ(bodies.size(), 3u);
    // Equal spin in the three bodies is what keeps the bike in one piece at the start.
    for (const RigidBody* body : bodies) EXPECT_EQ(body->angularVelocity, bodies.front()->angularVelocity);
    // After one frame the bike, thrown upwards from a height of 1, cannot have touched the ground
    // yet.
    application.RunFrame();
    EXPECT_FALSE(ragdoll.hasContact);
    ExpectRest(bodies);
    EXPECT_TRUE(ragdoll.hasContact);
}

TEST_F(RagdollTest, LooksLikeTheOneThatItStandsInFor) {
    SceneObject& graphics = Resources::Load<Template>("Player/RiderGraphics")->Instantiate();
    auto& worn = *graphics.FindChild("figure")->Find<SkinnedMeshRenderer>();
    // New objects that nothing else holds, so the comparisons of pointers below succeed only if
    // the ragdoll took over these very ones.
    worn.mesh = std::make_shared<Mesh>();
    worn.materials = {std::make_shared<Material>()};
    auto& ragdoll = Make<RagdollRider>("Player/RagdollRider");
    ragdoll.object().SetActive(false);  // as long as nobody crashes
    ragdoll.SetEquipment(graphics);
    const auto& shown = *ragdoll.object().FindDescendant("figure")->Find<SkinnedMeshRenderer>();
    EXPECT_EQ(shown.mesh, worn.mesh);
    EXPECT_EQ(shown.materials, worn.materials);
    EXPECT_EQ(shown.bones.front(), ragdoll.pelvis) << "it bends with its own bones";
    EXPECT_FALSE(ragdoll.object().FindDescendant("jersey")) << "it would be drawn twice";
}

TEST_F(RagdollTest, IsSeenBetweenTwoSteps) {
    auto& rider = Make<RagdollRider>("Player/RagdollRider");
    rider.object().transform.SetPosition({0, 2, 0});
    rider.ThrowRider({8, 2, 0});
    const Transform& head = rider.object().FindDescendant("head")->transform;
    application.RunFor(0.2);
    // OnFrame leaves the pose that is seen in the transforms, and FixedTick puts the bodies' own
    // pose back. Without this call, before could be a blended place.
    rider.FixedTick();
    const Vector3 before = head.position();
    application.RunFrame();
    const glm::mat4 after = head.matrix();
    // A quarter of a step has passed, so a head that went from x = 1.0 to 1.2 should be seen at
    // 1.05.
    application.clock.stepShare = 0.25;
    rider.OnFrame();
    EXPECT_LT(glm::distance(head.position(), Lerp(before, Vector3(after[3]), 0.25f)), 0.005f);
    rider.FixedTick();
    EXPECT_EQ(head.matrix(), after) << "what is seen must not move the bodies";
}
