/*
 * Lets bodies fall, collide and vanish in a real application and checks where they end and which
 * touches they report. Small makers build boxes, a ground, a rag doll and a wavy track; Watch
 * turns touches into a text that a test can compare as a whole. The tests step the application
 * frame by frame or for some seconds, since touches and movement come only with its steps.
 */
#include "engine/bodies/BodyWorld.h"
#include "engine/bodies/BoxCollider.h"
#include "engine/bodies/CapsuleCollider.h"
#include "engine/bodies/ConeJoint.h"
#include "engine/bodies/HeightCollider.h"
#include "engine/bodies/HingeJoint.h"
#include "engine/bodies/RigidBody.h"
#include "engine/core/Application.h"
#include "engine/core/Layers.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Has a collider but no body, so it stays where it is until a test adds a RigidBody.
SceneObject& MakeBox(const char* name, const Vector3& position, const Vector3& size = Vector3(1)) {
    SceneObject& box = SceneObject::Create(name);
    box.transform.SetPosition(position);
    box.Add<BoxCollider>().size = size;
    return box;
}

// The centre is at -1 and half the height is 1, so the surface lies at y = 0.
SceneObject& MakeGround() {
    return MakeBox("ground", {0, -1, 0}, {100, 2, 100});
}

/// Notes what a body touches: "+ground -ground".
std::string& Watch(RigidBody& body, std::string& notes) {
    // The handlers keep references to the text, so it must live as long as they can be called.
    body.onTouch.Add([&](const RigidBody::Touch& touch) { notes += "+" + touch.other->name + " "; });
    body.onTouchEnd.Add([&](const RigidBody::Touch& touch) {
        // A touch also ends when the other object is removed, and then there is no name to ask
        // for.
        notes += "-" + (touch.other ? touch.other->name : "removed") + " ";
    });
    return notes;
}

// --- A rag doll and a track to throw it on

constexpr float kneeLimit = 120;

// The capsule is moved by half its length, so the limb's origin is at one end of it and a turn
// swings the limb about that end.
template <class JointType>
SceneObject& AddLimb(SceneObject& parent, const Vector3& place, float turn, float length, float radius,
                     float mass) {
    SceneObject& limb = SceneObject::Create("limb", &parent);
    limb.transform.SetLocalPosition(place);
    limb.transform.SetLocalRotation(AngleAxis(turn, {0, 0, 1}));
    auto& capsule = limb.Add<CapsuleCollider>();
    capsule.centre = {0, length / 2, 0};
    capsule.length = length;
    capsule.radius = radius;
    limb.Add<RigidBody>().mass = mass;
    limb.Add<JointType>();
    return limb;
}

// Builds eleven bodies of 80 in mass together: pelvis, chest, one limb on top, and on either side
// two upper limbs with a lower one each. Limbs point up unless turned, so 180 degrees lets the
// thighs hang straight down.
SceneObject& MakeRagdoll(const Vector3& position) {
    SceneObject& pelvis = SceneObject::Create("pelvis");
    pelvis.transform.SetPosition(position);
    auto& hips = pelvis.Add<CapsuleCollider>();
    hips.radius = 0.13f;
    hips.length = 0.3f;
    pelvis.Add<RigidBody>().mass = 15;
    SceneObject& chest = AddLimb<ConeJoint>(pelvis, {0, 0.15f, 0}, 0, 0.4f, 0.14f, 20);
    AddLimb<ConeJoint>(chest, {0, 0.42f, 0}, 0, 0.3f, 0.12f, 5);
    for (const float side : {-1.0f, 1.0f}) {
        SceneObject& arm = AddLimb<ConeJoint>(chest, {0, 0.35f, side * 0.2f}, 150, 0.3f, 0.05f, 3);
        SceneObject& thigh = AddLimb<ConeJoint>(pelvis, {0, -0.1f, side * 0.1f}, 180, 0.42f, 0.08f, 9);
        for (SceneObject* upper : {&arm, &thigh}) {
            // Every hinge sits 0.42 along its upper limb, the arms included; ThrowRagdoll checks
            // all of them against this one number.
            auto& joint = *AddLimb<HingeJoint>(*upper, {0, 0.42f, 0}, 0, 0.4f, 0.05f, 4).Find<HingeJoint>();
            joint.axis = {0, 0, 1};
            joint.maxAngle = kneeLimit;
        }
    }
    return pelvis;
}

// Serves both to build the track and to check against it, so the two can't differ.
float TrackHeight(float x) {
    return std::cos(x * 0.3f);
}

// Four rows of 400 heights, 4 apart. The outer rows are lifted by 13 and form walls, so a doll
// can't leave sideways.
void MakeTrack() {
    constexpr size_t columns = 400;
    constexpr float spacing = 0.4f, width = 4;
    std::vector<float> heights;
    for (const float lift : {13.0f, 0.0f, 0.0f, 13.0f})
        for (size_t i = 0; i < columns; ++i)
            heights.push_back(TrackHeight(spacing * static_cast<float>(i)) + lift);
    auto& track = SceneObject::Create("track").Add<HeightCollider>();
    // Half of the length, 0.4 * 399 / 2 = 79.8. This puts the first column at x = 0, where
    // TrackHeight(x) is the ground at x.
    track.centre.x = spacing * (columns - 1) / 2;
    track.SetHeights(std::move(heights), columns, {spacing, width});
}

/// Throws a rag doll down the track; gives the place of every limb after some seconds.
std::vector<Vector3> ThrowRagdoll() {
    // A new application for each throw: its random numbers start alike, which the comparison of
    // two throws depends on.
    Application application;
    MakeTrack();
    SceneObject& pelvis = MakeRagdoll({10, 6, 0});
    std::vector<RigidBody*> bodies;
    pelvis.ForEach<RigidBody>([&](RigidBody& body) { bodies.push_back(&body); });
    // Values in braces are computed from left to right, so the two random numbers are always drawn
    // in the same order.
    for (RigidBody* body : bodies)
        body->velocity = {40 + application.random.Float(-7, 7), application.random.Float(-12, 2), 0};

    for (int frame = 0; frame < 900; ++frame) {
        application.RunFrame();
        for (RigidBody* body : bodies) {
            const Vector3 place = body->object().transform.position();
            EXPECT_GT(place.y, TrackHeight(place.x) - 0.1f) << "fell through the ground in frame " << frame;
        }
        if (testing::Test::HasFailure()) break;
    }
    std::vector<Vector3> places;
    for (RigidBody* body : bodies) {
        places.push_back(body->object().transform.position());
        // Exactly zero, not just slow: a body at rest must be halted.
        EXPECT_EQ(body->velocity, Vector3(0)) << "did not come to rest";
        if (!body->object().Find<HingeJoint>()) continue;
        const Quaternion bend = body->object().transform.localRotation();
        // Gives the turn about z within -180 to 180. A quaternion and its negative mean the same
        // turn: z = -0.5, w = -0.866 gives -150, doubled -300, and the remainder makes it 60.
        const float angle = std::remainder(glm::degrees(2 * std::atan2(bend.z, bend.w)), 360.0f);
        EXPECT_TRUE(angle > -5 && angle < kneeLimit + 5) << "a joint bends to " << angle;
        EXPECT_NEAR(body->object().transform.localPosition().y, 0.42f, 0.02f) << "a limb hangs loose";
    }
    return places;
}

}  // namespace

TEST(RigidBodyTest, FallsRestsAndReportsOneTouch) {
    Application application;
    MakeGround();
    SceneObject& box = MakeBox("box", {0, 5, 0});
    RigidBody& body = box.Add<RigidBody>();
    std::string notes;
    Watch(body, notes);
    float speed = 0;
    body.onTouch.Add([&](const RigidBody::Touch& touch) {
        // The velocity of the other body as seen from this one: the box falls, so y is positive.
        speed = touch.relativeVelocity.y;
        ASSERT_FALSE(touch.points.empty());
        for (const Vector3& point : touch.points) EXPECT_NEAR(point.y, 0, 0.05f);
    });

    application.RunFor(2);
    EXPECT_EQ(notes, "+ground ");
    // The lower side of the box starts at 4.5, so it lands with the root of 2 * 9.81 * 4.5, about
    // 9.4.
    EXPECT_NEAR(speed, std::sqrt(2 * 9.81f * 4.5f), 0.2f);
    EXPECT_NEAR(box.transform.position().y, 0.5f, 0.01f);

    // A jump by hand ends the touch too, but the end is reported with the next frame.
    box.transform.SetPosition({0, 3, 0});
    body.velocity = {1, 0, 0};
    application.RunFrame();
    EXPECT_EQ(notes, "+ground -ground ");
    EXPECT_NEAR(box.transform.position().x, 1.0f / 60, 1e-4f);

    box.SetActive(false);
    const Vector3 place = box.transform.position();
    application.RunFor(1);
    EXPECT_EQ(box.transform.position(), place);
    EXPECT_EQ(body.velocity, Vector3(0));
}

TEST(RigidBodyTest, RagdollsComeToRestAlikeInEveryRun) {
    // Compared without tolerance: the smallest difference in order or rounding grows with each
    // bounce.
    EXPECT_EQ(ThrowRagdoll(), ThrowRagdoll());
}

TEST(RigidBodyTest, KinematicBodiesTouchWhatTheirLayerMeets) {
    Application application;
    // The rider passes through the ramp at 4 without a note, but still meets the wall, which keeps
    // its default layer.
    Service<BodyWorld>().SetColliding(Layers::Figure, Layers::Obstacle, false);
    MakeBox("ramp", {4, 0, 0}).layer = Layers::Obstacle;
    MakeBox("wall", {8, 0, 0});
    SceneObject& rider = MakeBox("rider", {0, 0, 0});
    rider.layer = Layers::Figure;
    RigidBody& body = rider.Add<RigidBody>();
    body.isKinematic = true;
    std::string notes;
    Watch(body, notes);
    body.onTouch.Add(
        [](const RigidBody::Touch& touch) { EXPECT_EQ(touch.relativeVelocity, Vector3(-20, 0, 0)); });

    for (int step = 1; step <= 60; ++step) {
        // The steps amount to 12 a second, yet 20 is given as velocity. The touch must report the
        // given one.
        body.MoveTo({0.2f * static_cast<float>(step), 0, 0}, rider.transform.rotation(), {20, 0, 0});
        application.RunFrame();
        EXPECT_FLOAT_EQ(rider.transform.position().x, 0.2f * static_cast<float>(step));
    }
    EXPECT_EQ(notes, "+wall -wall ");
}

TEST(RigidBodyTest, TouchesMayRemoveBodies) {
    Application application;
    SceneObject& ground = MakeGround();
    SceneObject& box = MakeBox("box", {0, 1, 0});
    SceneObject& bomb = MakeBox("bomb", {0, 3, 0});
    std::string notes;
    Watch(box.Add<RigidBody>(), notes);
    Ref<RigidBody> fuse = bomb.Add<RigidBody>();
    // Removes the falling body itself and what the box rests on while touches are being reported.
    // The box must still hear of the bomb, and then of both ends.
    fuse->onTouch.Add([&](const RigidBody::Touch&) {
        bomb.RemoveNow();
        ground.RemoveNow();
    });

    application.RunFor(1);
    EXPECT_FALSE(fuse);
    EXPECT_EQ(notes, "+ground +bomb -removed -removed ");
    EXPECT_LT(box.transform.position().y, 0) << "nothing holds it any more";
}
