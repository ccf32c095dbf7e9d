/*
 * Checks two kinds of wheel. Wheel turns by an angle of its own and keeps its spin as the
 * difference from the old angle, so tests set oldAngle to give it speed. ParticleWheel is a centre
 * with 14 rim particles joined by links, and turns because its rim moves. Both take throttle and
 * brake as requests that hold for one step and have to be repeated, apart from the permanent brake
 * of Wheel.
 */
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpring.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/PhysicsSystem.h"
#include "game/physics/Torque.h"
#include "game/physics/Wheel.h"

#include <numbers>

#include <gtest/gtest.h>

using namespace VerletPhysics;

namespace {

// One substep: a step of 1/60 second has 17 of them.
constexpr double dt = 1.0 / 1020;

// A wheel on a fork.
class WheelTest : public testing::Test {
protected:
    WheelTest() {
        system.SetGravity({0, 0});
        wheel.Init({0, 0}, 1, 0.8, 0.1);
        fork.AddParticle({0, 2}, 10);
        // The stick belongs to the fork; the wheel just gets a pointer to it, through which its
        // drive can act on the fork.
        wheel.driveStick = &fork.Add<ConstraintStick>(*fork.particles()[0], *wheel.center);
    }
    // The turn made in one substep, not in a second.
    double spin() const { return wheel.angle - wheel.oldAngle; }

    PhysicsSystem system;
    Wheel& wheel = system.AddPhysicsObject(std::make_unique<Wheel>("wheel"));
    PhysicsObject& fork = system.AddPhysicsObject(std::make_unique<PhysicsObject>("fork"));
};

}  // namespace

TEST_F(WheelTest, SpinsOnAndStaysWithinAWholeTurn) {
    wheel.angle = 2 * std::numbers::pi + 0.05;
    wheel.oldAngle = wheel.angle - 0.1;
    // The spin of 0.1 is damped by 0.9998 to 0.09998. The full turn is then taken off both angles,
    // since taking it off one alone would look like a huge spin.
    wheel.Integrate(dt);
    EXPECT_NEAR(wheel.angle, 0.05 + 0.09998, 1e-12);
    EXPECT_NEAR(spin(), 0.09998, 1e-12);

    // 60 steps of 17 substeps are 1020, and the call by hand above makes 1021.
    for (int i = 0; i < 60; ++i) system.UpdatePhysics(0);
    EXPECT_NEAR(spin(), 0.1 * std::pow(0.9998, 1021), 1e-9);
    EXPECT_LE(std::abs(wheel.angle), 2 * std::numbers::pi);
    EXPECT_NEAR(wheel.angularVelocity, spin() * 1020, 0.2) << "also in the step that wraps";
}

TEST_F(WheelTest, DrivesAndPushesTheForkBack) {
    system.UpdatePhysics(0);
    // A torque this small counts as none and doesn't set the throttling flag.
    wheel.SetTorque(0.0005);
    EXPECT_FALSE(wheel.isThrottling);
    wheel.SetTorque(20);
    EXPECT_TRUE(wheel.isThrottling);
    system.UpdatePhysics(0);
    EXPECT_GT(wheel.angularVelocity, 0);
    // The fork's particle sits above the axle, so a push to the right turns it clockwise while the
    // wheel turns counterclockwise.
    EXPECT_GT(fork.particles()[0]->motion().x, 0) << "the fork turns the other way";
    EXPECT_FALSE(wheel.isThrottling);
    const double before = spin();
    system.UpdatePhysics(0);
    EXPECT_LT(spin(), before) << "torque lasts one step";
}

TEST_F(WheelTest, BrakesToAHold) {
    system.UpdatePhysics(0);
    wheel.oldAngle = wheel.angle - 0.05;
    // Makes the single SetBrake call last for all 600 steps.
    wheel.permaBrake = true;
    wheel.SetBrake(1000);
    for (int i = 0; i < 600; ++i) system.UpdatePhysics(0);
    EXPECT_NEAR(spin(), 0, 1e-6);
    wheel.permaBrake = false;
    // This step uses up the brake that is still set; the spin given after it then loses no more
    // than damping takes.
    system.UpdatePhysics(0);
    wheel.oldAngle = wheel.angle - 0.05;
    system.UpdatePhysics(0);
    EXPECT_GT(spin(), 0.04) << "the brake is off";
}

TEST_F(WheelTest, CutsABrakeThatTurnsRound) {
    system.UpdatePhysics(0);
    const auto spinAfterBraking = [&](double given) {
        wheel.oldAngle = wheel.angle - given;
        wheel.SetBrake(1e5);
        wheel.ApplyForces();
        return spin();
    };
    // ApplyForces alone leaves a spin of 0.1 as it is, but cuts one of -0.1 to a tenth, before any
    // integration.
    EXPECT_NEAR(spinAfterBraking(0.1), 0.1, 1e-12);
    EXPECT_NEAR(spinAfterBraking(-0.1), -0.01, 1e-12);
}

TEST(ParticleWheel, IsARingOfEqualWeights) {
    for (const double weight : {1.5, 0.3}) {
        ParticleWheel wheel("wheel");
        wheel.Init({10, 5}, weight, 0.8);
        EXPECT_EQ(wheel.center->weight, 0.5);
        // The centre takes 0.5 and the 14 rim particles share the rest, but at least 0.1: 1.5
        // leaves 1 to share, whereas 0.3 would leave less than nothing.
        EXPECT_NEAR(wheel.rim[3]->weight, (weight > 1 ? 1 : 0.1) / 14, 1e-12);
        EXPECT_EQ(wheel.rim[0]->position, Vector2d(10.8, 5));
        // Number 7 of 14 lies opposite number 0, at 10 - 0.8.
        EXPECT_NEAR(wheel.rim[7]->position.x, 9.2, 1e-12);
        EXPECT_EQ(wheel.particles().size(), 15);
    }
}

// The wheel solves its links by itself. It must do the same as an object that holds them in this order.
TEST(ParticleWheel, SolvesItsLinksInTheirOrder) {
    ParticleWheel wheel("wheel");
    wheel.Init({0, 0}, 1.5, 0.8);
    PhysicsObject ring("ring");
    // The ring works on particles of its own with the same start values, which is why the knock
    // below is given to both.
    Particle& center = ring.AddParticle(*wheel.center);
    std::vector<Particle*> rim;
    for (const Particle* particle : wheel.rim) rim.push_back(&ring.AddParticle(*particle));
    // Each link starts from the positions the one before has left, so the order shows in the
    // result. A rim link comes before the spoke of its later particle, and the link that closes
    // the ring before the last spoke.
    for (int i = 0; i < 14; ++i) {
        if (i > 0) ring.Add<ConstraintStickDamper>(*rim[i - 1], *rim[i], 1);
        if (i == 13) ring.Add<ConstraintStickDamper>(*rim[13], *rim[0], 1);
        ring.Add<ConstraintSpring>(center, *rim[i], 560);
    }
    // The links that skip one neighbour come after all the others.
    for (int i = 0; i < 14; ++i) ring.Add<ConstraintStickDamper>(*rim[i], *rim[(i + 2) % 14], 1);

    // Pushes one particle off the circle; an undisturbed wheel would give the links hardly
    // anything to solve.
    wheel.rim[10]->position.y += 0.2;
    rim[10]->position.y += 0.2;
    for (int step = 0; step < 100; ++step) {
        for (PhysicsObject* object : {static_cast<PhysicsObject*>(&wheel), &ring}) {
            object->Integrate(dt);
            object->SatisfyConstraints(dt);
        }
    }
    EXPECT_EQ(wheel.center->position, center.position);
    for (int i = 0; i < 14; ++i) EXPECT_EQ(wheel.rim[i]->position, rim[i]->position);
    EXPECT_NEAR((rim[10]->position - center.position).length(), 0.8, 0.01);
}

TEST(ParticleWheel, IsDrivenOnItsRimAndBrakedAgainstTheFrame) {
    ParticleWheel wheel("wheel");
    wheel.Init({0, 0}, 1.5, 1);
    Particle frame({3, 0}, 10);
    wheel.SetThrottleParticle(frame);
    // The throttle particle has to be set by now, because the brake is a constraint between the
    // rim and that particle. It is the last one in the list.
    const IConstraint& brake = *wheel.constraints().back();

    wheel.SetThrottleAmount(10);
    wheel.ApplyForces();
    // The rim particle weighs 1/14, so dividing by its weight multiplies by 14. The push is
    // upwards at (1, 0), hence counterclockwise.
    EXPECT_NEAR(wheel.rim[0]->acceleration.y, 10 * 0.5299999713897705 * 14, 1e-9);
    EXPECT_FALSE(brake.isActive);
    wheel.rim[0]->acceleration = {};
    wheel.ApplyForces();
    EXPECT_EQ(wheel.rim[0]->acceleration, Vector2d::zero) << "the throttle lasts one step";

    // The brake holds the rim where it is, and keeps its strength of 0.15 a second however it is turned.
    wheel.SetBrake(100);
    wheel.ApplyForces();
    EXPECT_TRUE(brake.isActive);
    // The brake took the present distance as its length when it was switched on, so at first there
    // is nothing to correct.
    wheel.constraints().back()->Satisfy(dt);
    EXPECT_NEAR(wheel.rim[0]->position.x, 1, 1e-12);
    wheel.rim[0]->position.x = 2;
    // The rim's share of a correction goes by inverse weight: 14 / (14 + 0.1), about 0.993, as the
    // frame is much heavier.
    const double ofRim = wheel.rim[0]->invWeight / (wheel.rim[0]->invWeight + frame.invWeight);
    wheel.constraints().back()->Satisfy(dt);
    EXPECT_NEAR(wheel.rim[0]->position.x, 2 - 0.15 * dt * ofRim, 1e-9);
    wheel.ApplyForces();
    EXPECT_FALSE(brake.isActive) << "and so does the brake";
}

TEST(ParticleWheel, LosesItsRimsMotionToRollingResistance) {
    ParticleWheel wheel("wheel");
    wheel.Init({0, 0}, 1.5, 1);
    wheel.center->oldPosition = {-0.5, 0};
    wheel.rim[0]->oldPosition = wheel.rim[0]->position - Vector2d(0.5, 0.2);
    for (const double resistance : {0.25, 1.0}) {
        wheel.rollingResistance = resistance;
        // Switches off the ordinary damping, so that any loss comes from the rolling resistance.
        wheel.damp = 1;
        const Vector2d before = wheel.rim[0]->motion();
        wheel.Integrate(dt);
        // Only the motion relative to the centre is reduced. The shared 0.5 in x stays, while 0.2
        // in y becomes 0.15 at a resistance of 0.25 and then 0 at 1.
        EXPECT_NEAR(wheel.rim[0]->motion().y, before.y * (1 - resistance), 1e-12);
        EXPECT_NEAR(wheel.rim[0]->motion().x, 0.5, 1e-12);
        EXPECT_NEAR(wheel.center->motion().x, 0.5, 1e-12);
    }
}
