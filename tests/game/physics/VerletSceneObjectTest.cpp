/*
 * Checks the component that ties a PhysicsSystem to a scene object: it places the scene object
 * among the bodies, notices broken numbers, remembers earlier positions and angles, and blends
 * towards another system. The fixture builds a system of one wheel and one body without gravity.
 * Where two systems meet, both come from the same Make(), so that their objects and particles
 * match by index.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/physics/VerletSceneObject.h"
#include "game/physics/Wheel.h"

#include <limits>
#include <numbers>

#include <gtest/gtest.h>

using namespace VerletPhysics;
using Engine::Vector3;

namespace {

class VerletSceneObjectTest : public testing::Test {
protected:
    VerletBuilder::VerletSceneObject& Make() {
        auto& component = Engine::SceneObject::Create("physics").Add<VerletBuilder::VerletSceneObject>();
        component.physicsSystem = std::make_unique<PhysicsSystem>();
        component.physicsSystem->SetGravity({0, 0});
        // The wheel has to be added first, because WheelOf casts object 0 to Wheel without a
        // check.
        component.physicsSystem->AddPhysicsObject(std::make_unique<Wheel>("wheel")).Init({0, 0}, 1, 1, 1);
        PhysicsObject& body =
            component.physicsSystem->AddPhysicsObject(std::make_unique<PhysicsObject>("body"));
        // The middle (1, 1) is that of the wheel's centre (0, 0) and the body's second particle
        // (2, 2). The first one at (9, 9) is there to show that it doesn't count.
        body.AddParticle({9, 9}, 1);
        body.AddParticle({2, 2}, 1);
        return component;
    }
    static Wheel& WheelOf(VerletBuilder::VerletSceneObject& component) {
        return static_cast<Wheel&>(*component.physicsSystem->physicsObjects()[0]);
    }

    // Members are initialised in this order: the application has to exist before Make() creates
    // scene objects, and the component before its wheel is looked up.
    Engine::Application application;
    VerletBuilder::VerletSceneObject& component = Make();
    Wheel& wheel = WheelOf(component);
};

}  // namespace

TEST_F(VerletSceneObjectTest, StaysInTheMiddleOfItsBodies) {
    component.UpdatePhysics(0);
    EXPECT_EQ(component.object().transform.position(), Vector3(1, 1, 0));
    component.physicsSystem = std::make_unique<PhysicsSystem>();
    component.UpdateTransform();
    EXPECT_EQ(component.object().transform.position(), Vector3(1, 1, 0)) << "nothing to follow";
}

TEST_F(VerletSceneObjectTest, NoticesALostParticle) {
    EXPECT_TRUE(component.isSane());
    // One bad coordinate is enough, even in an old position.
    wheel.center->oldPosition.y = std::numeric_limits<double>::quiet_NaN();
    EXPECT_FALSE(component.isSane());
}

TEST_F(VerletSceneObjectTest, RemembersTwoSteps) {
    for (int step = 1; step <= 3; ++step) {
        // Storing comes before moving, so the third turn stores the 2 of the second, and the 1
        // before it becomes the older one.
        component.StoreOldPositions();
        component.StoreOldAngles();
        wheel.center->position.x = wheel.angle = step;
    }
    EXPECT_EQ(wheel.center->oldPositionLowFrequency.x, 2);
    EXPECT_EQ(wheel.center->olderPositionLowFrequency.x, 1);
    EXPECT_EQ(wheel.oldAngleLowFrequency, 2);
}

TEST_F(VerletSceneObjectTest, FollowsAnotherSystem) {
    VerletBuilder::VerletSceneObject& other = Make();
    WheelOf(other).center->position = {4, 8};
    WheelOf(other).angle = 1;
    wheel.angle = 2 * std::numbers::pi + 0.5;
    // The factor is the share of its own state that is kept. With 1 nothing moves, but the angle
    // of 2 pi + 0.5 is still brought back to 0.5.
    component.UpdateLowPass(other, 1);
    EXPECT_EQ(wheel.position(), Vector2d::zero);
    EXPECT_NEAR(wheel.angle, 0.5, 1e-9);
    // A quarter comes from the other system: 0.25 * (4, 8) = (1, 2), and the angle is 0.75 * 0.5 +
    // 0.25 * 1 = 0.625. The old position stays where it was.
    component.UpdateLowPass(other, 0.75f);
    EXPECT_EQ(wheel.position(), Vector2d(1, 2));
    EXPECT_NEAR(wheel.angle, 0.625, 1e-6);
    EXPECT_EQ(wheel.center->oldPosition, Vector2d::zero);
    component.SetState(other);
    EXPECT_EQ(wheel.position(), Vector2d(4, 8));
}
