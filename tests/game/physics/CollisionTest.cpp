/*
 * Runs the collision constraints against height maps, first for one substep with exact numbers and
 * at the end for 3600 updates of a whole system. Speed is the difference between position and old
 * position, and spin that between angle and old angle, so the tests set up a motion by writing the
 * old values and read the result back in the same way. BeforePhysicsStep opens a step and Satisfy
 * then corrects positions and records whether there is contact.
 */
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/PhysicsSystem.h"
#include "game/physics/Wheel.h"

#include <gtest/gtest.h>

using namespace VerletPhysics;

namespace {

// 17 of these substeps make 1/60, which is what the tests hand to BeforePhysicsStep as 17 * dt.
constexpr double dt = 1.0 / 1020;

// The samples stand 1 apart, so this ground lies at height 0 from x = 0 to x = 99.
const CollisionHeightMap flat(std::vector<float>(100), {1, 1});

}  // namespace

TEST(ConstraintCollisionObject, LetsParticlesBounceAndSlide) {
    struct Case {
        const char* what;
        double elasticity, friction;
        Vector2d motion, after;
    };
    // Elasticity is the part of the falling speed that comes back upwards. With a friction of 0.5,
    // sliding loses 1.473 * dt, yet a particle with 2 * dt is stopped completely and one with 2.3
    // * dt is not, so the limit for holding lies above the loss in sliding.
    const Case cases[] = {
        {"bounces", 1, 0, {0.01, -0.02}, {0.01, 0.02}},
        {"keeps a part", 0.5, 0, {0.01, -0.02}, {0.01, 0.01}},
        {"only slides", 0, 0, {0.01, -0.02}, {0.01, 0}},
        // Weight and impact give a friction of 0.3 * 9.82 + 0.02.
        {"is slowed", 0, 1, {0.01, -0.02}, {0.01 - 2.966 * dt, 0}},
        {"is held when it hardly moves", 0, 0.5, {2 * dt, -1e-9}, {0, 0}},
        {"is not held when it moves", 0, 0.5, {2.3 * dt, -1e-9}, {(2.3 - 1.473) * dt, 0}},
    };
    for (const Case& test : cases) {
        PhysicsObject object("body");
        // Just below the surface, so that the collision finds the particle in the ground.
        Particle& particle = object.AddParticle({50, -1e-10}, 1);
        particle.oldPosition = particle.position - test.motion;
        ConstraintCollisionObject collision(object, flat, test.elasticity, test.friction);
        collision.BeforePhysicsStep(17 * dt);
        collision.Satisfy(dt);
        // The particle ends 0.001 above the ground. Its old position has to move along, or this
        // lift would show up as speed in the checks below.
        EXPECT_NEAR(particle.position.y, 0.001, 1e-9) << test.what;
        EXPECT_NEAR(particle.motion().x, test.after.x, 1e-9) << test.what;
        EXPECT_NEAR(particle.motion().y, test.after.y, 1e-9) << test.what;
    }
}

TEST(ConstraintCollisionObject, TellsItsContacts) {
    PhysicsObject object("body");
    Particle& particle = object.AddParticle({50, 1}, 1);
    Particle& other = object.AddParticle({50, 1}, 1);
    ConstraintCollisionParticles collision(object, {}, flat);
    int calls = 0;
    // Changes the collision while it is at work: the list of particles grows and the running
    // function is cleared. Clearing comes last because it may destroy the captures. The other
    // particle is in the ground too, yet the count must stay at 1.
    collision.callOnCollision = [&](const IntersectionResult& contact) {
        EXPECT_EQ(contact.normal, Vector2d(0, 1));
        ++calls;
        collision.AddParticle(other);
        collision.callOnCollision = nullptr;  // while it runs
    };
    const auto step = [&](double y) {
        collision.BeforePhysicsStep(1.0 / 60);
        particle.position.y = other.position.y = y;
        collision.Satisfy(dt);
        return collision.timeSinceContact;
    };
    step(-1);
    EXPECT_FALSE(collision.isInContact);
    collision.AddParticle(particle);
    step(-1);
    EXPECT_TRUE(collision.isInContact);
    EXPECT_EQ(calls, 1);
    // BeforePhysicsStep runs before the new contact is known, so the first step in the air still
    // gives 0 and the second one gives 1/60.
    EXPECT_EQ(step(1), 0);
    EXPECT_FALSE(collision.isInContact);
    EXPECT_NEAR(step(1), 1.0 / 60, 1e-12);
    EXPECT_TRUE(collision.RemoveParticle(particle));
    EXPECT_FALSE(collision.RemoveParticle(particle));
}

namespace {

class WheelCollisionTest : public testing::Test {
protected:
    // A radius of 1 at a height of 0.95 leaves the wheel 0.05 deep in the ground.
    WheelCollisionTest() { wheel.Init({50, 0.95}, 1, 1, 0.1); }
    // Sets speed and spin anew, but the place of the wheel carries over from one call to the next.
    void Roll(double speed, double spin) {
        wheel.center->oldPosition = wheel.center->position - Vector2d(speed, 0);
        wheel.oldAngle = wheel.angle - spin;
        collision.Satisfy(dt);
    }
    double speed() const { return wheel.center->motion().x; }
    double spin() const { return wheel.angle - wheel.oldAngle; }

    Wheel wheel{"wheel"};
    ConstraintCollisionWheel collision{wheel, flat, 50, 1, 0};
};

}  // namespace

TEST_F(WheelCollisionTest, RollsOnWithoutSliding) {
    // With a radius of 1 this spin moves the rim back as fast as the centre goes forward. The rim
    // stands still on the ground, so friction has nothing to change.
    Roll(0.01, -0.01);
    EXPECT_NEAR(speed(), 0.01, 1e-12);
    EXPECT_NEAR(spin(), -0.01, 1e-12);
    // Elasticity times dt is the part of the depth that one substep takes away: 0.05 * 50 / 1020,
    // about 0.00245.
    EXPECT_NEAR(wheel.position().y, 0.95 + 0.05 * 50 * dt, 1e-12);
    EXPECT_TRUE(collision.isInContact);
    EXPECT_NEAR(collision.contactAngle(), -90, 1e-4);
    EXPECT_TRUE(collision.HasContact(0.05f));
}

TEST_F(WheelCollisionTest, TurnsSpinIntoDriveAndSlidingIntoSpin) {
    Roll(0, -0.01);  // a spinning wheel that stands
    EXPECT_GT(speed(), 0);
    EXPECT_GT(spin(), -0.01);
    Roll(0.01, 0);  // a locked one that slides
    EXPECT_LT(speed(), 0.01);
    EXPECT_LT(spin(), 0);
}

TEST_F(WheelCollisionTest, ComesOutOfTheGroundAtOnce) {
    wheel.center->position.y = 0.3;
    collision.elasticity = 0;
    Roll(0, 0);
    // Of a depth of 0.7, one substep removes 0.55 and leaves 0.15, even without elasticity.
    EXPECT_NEAR(wheel.position().y, 0.85, 1e-12);
}

TEST_F(WheelCollisionTest, IsPulledToTheGroundWhenItHasJustLeftIt) {
    wheel.center->position.y = 1.05;
    // The weak force comes first and moves nothing, so the strong one also starts from 1.05 and
    // pulls the wheel down by about 0.0006.
    for (const double force : {0.01, 10.0}) {
        collision.stickToGroundForce = force;
        Roll(0, 0);
        EXPECT_NEAR(wheel.position().y, force > 0.01 ? 1.05 - 10 * dt * 0.06 : 1.05, 1e-12);
        EXPECT_FALSE(collision.isInContact);
    }
    // The wheel reaches to x = 99.5, past the last sample at 99. The force is still 10, but there
    // must be no pull.
    wheel.center->position = {98.5, 1.05};  // at the end of the ground
    Roll(0, 0);
    EXPECT_EQ(wheel.position().y, 1.05);
}

TEST(ConstraintCollisionParticleWheel, PushesTheRimOutAndPullsTheCentreDown) {
    ParticleWheel wheel("wheel");
    wheel.Init({50, 0.95}, 1.5, 1);
    ConstraintCollisionParticleWheel collision(wheel, flat, 0, 0);
    collision.BeforePhysicsStep(17 * dt);
    collision.Satisfy(dt);
    EXPECT_TRUE(collision.isInContact);
    for (const Particle* particle : wheel.rim) EXPECT_GT(particle->position.y, 0);
    EXPECT_EQ(wheel.position().y, 0.95);

    // Lifts the whole wheel clear of the ground, with its centre going from 0.95 to 1.04, so that
    // the pull can be read from the centre.
    for (const auto& particle : wheel.particles()) particle->Shift({0, 0.09});
    collision.BeforePhysicsStep(17 * dt);
    collision.stickToGroundForce = 10;
    collision.Satisfy(dt);
    EXPECT_NEAR(wheel.position().y, 1.04 - 10 * dt * 0.09, 1e-12);
    EXPECT_FALSE(collision.isInContact);
}

// Down a slope, through a valley, over a step, and to rest: nothing falls through, blows up or rolls for
// ever.
TEST(Wheels, RollOverLandAndComeToRest) {
    std::vector<float> heights;
    for (int i = 0; i < 400; ++i) {
        const float x = static_cast<float>(i) * 0.5f;
        // The parts join without a jump up to x = 80: the slope reaches 0 at x = 40, and the
        // valley starts and ends at 0 and is 2 deep at x = 50. Then comes the step of 0.3.
        heights.push_back(x < 40   ? 12 - 0.3f * x
                          : x < 60 ? -1 - std::cos((x - 50) / 10 * 3.14159f)
                          : x < 80 ? 0
                                   : 0.3f);
    }
    const CollisionHeightMap ground(heights, {0.5, 1});
    PhysicsSystem system;
    ParticleWheel& soft = system.AddPhysicsObject(std::make_unique<ParticleWheel>("soft"));
    soft.Init({5, 13}, 1.5, 0.8);
    soft.Add<ConstraintCollisionParticleWheel>(soft, ground, 0.8, 86);
    Wheel& rigid = system.AddPhysicsObject(std::make_unique<Wheel>("rigid"));
    rigid.Init({15, 9}, 1.5, 0.8, 0.1);
    rigid.Add<ConstraintCollisionWheel>(rigid, ground, 0.8, 0.5, 0.02);
    soft.rollingResistance = 0.001;

    for (int step = 0; step < 60 * 60; ++step) {
        system.UpdatePhysics(0);
        for (const Vector2d& place : {soft.position(), rigid.position()}) {
            // Samples are 0.5 apart, so twice x is the index, and below 399 there is another
            // sample to the right.
            const auto sample = static_cast<int>(place.x * 2);
            ASSERT_GE(sample, 0) << step;
            ASSERT_LT(sample, 399) << step;
            ASSERT_GT(place.y, ground.GetHeightAt(sample)) << step;
            ASSERT_LT(place.y, 15) << step;
        }
    }
    EXPECT_NEAR(soft.position().x, 50, 1) << "lies in the valley";
    EXPECT_GT(rigid.position().x, 81) << "is over the step";
    EXPECT_LT(soft.velocity.length(), 0.1);
    EXPECT_LT(rigid.velocity.length(), 0.1);
}
