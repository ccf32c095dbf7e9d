/*
 * Exercises a single PhysicsObject and the parts it holds, calling the phases of a step by hand
 * instead of through a PhysicsSystem. That allows each phase to be checked alone: solving
 * constraints, integrating, deriving transform and velocities, and applying forces. Constraints
 * and forces are created through the object and kept here as references, so that the tests can
 * change them or read them back afterwards.
 */
#include "engine/core/Log.h"
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/Force.h"
#include "game/physics/PhysicsObject.h"
#include "game/physics/Torque.h"

#include <numbers>
#include <string>

#include <gtest/gtest.h>

using namespace VerletPhysics;

namespace {

// Notes when it is solved.
template <class Base>
struct Witness : Base {
    // Keeps a reference to the notes, so the string must outlive each call that solves or prepares
    // the constraint.
    Witness(std::string& notes, char name) : notes(notes), name(name) {}
    void BeforePhysicsStep(double) override { notes += name; }
    void Satisfy(double) override { notes += name; }
    std::string& notes;
    char name;
};
using Ordinary = Witness<IConstraint>;
using Precise = Witness<IConstraintPrecise>;

}  // namespace

TEST(PhysicsObject, SolvesConstraintsInTheOrderAddedAndPreciseOnesLast) {
    std::string notes;
    PhysicsObject object;
    object.Add<Ordinary>(notes, 'a');
    object.Add<Ordinary>(notes, 'b');
    const Precise& first = object.Add<Precise>(notes, 'X');
    object.Add<Ordinary>(notes, 'c').isActive = false;
    object.Add<Precise>(notes, 'Y');
    object.Add<Ordinary>(notes, 'd');
    // The inactive 'c' is left out of solving, yet BeforePhysicsStep below still reaches it. 'X'
    // was added before 'c' and 'd' but is solved after them, since it is a precise one.
    object.SatisfyConstraints(0);
    EXPECT_EQ(std::exchange(notes, ""), "abdXY");
    object.BeforePhysicsStep(0);
    EXPECT_EQ(std::exchange(notes, ""), "abcdXY");

    EXPECT_NE(object.RemoveConstraint(first), nullptr);
    // An ordinary constraint that comes late still goes ahead of the precise 'Y' that is already
    // there.
    object.Add<Ordinary>(notes, 'e');
    object.SatisfyConstraints(0);
    EXPECT_EQ(notes, "abdeY");
}

TEST(PhysicsObject, MovesParticlesByTheirMotionAndAcceleration) {
    PhysicsObject object("body");
    object.damp = 0.5;
    Particle& particle = object.AddParticle({10, 0}, 2);
    particle.oldPosition = {8, 0};
    particle.acceleration = {0, -4};
    // The motion (2, 0) is halved by damp to (1, 0), and the acceleration adds -4 * 0.5 * 0.5 = -1
    // in y. So (10, 0) becomes (11, -1), and the place it left becomes the old position.
    object.Integrate(0.5);
    EXPECT_EQ(particle.position, Vector2d(11, -1));
    EXPECT_EQ(particle.oldPosition, Vector2d(10, 0));
}

TEST(PhysicsObject, KnowsItsCentreOfMass) {
    PhysicsObject object;
    Particle& heavy = object.AddParticle({0, 0}, 3);
    object.AddParticle({4, 8}, 1);
    // The reference from the first AddParticle must stay valid when more particles are added.
    EXPECT_EQ(object.particles().front().get(), &heavy);
    EXPECT_EQ(object.weight(), 4);
    // x is (3 * 0 + 1 * 4) / 4 = 1 and y is (3 * 0 + 1 * 8) / 4 = 2.
    EXPECT_EQ(object.centerOfMass(), Vector2d(1, 2));

    std::string logged;
    Engine::Log::SetCallback([&](const Engine::Log::Entry& entry) { logged = entry.message; });
    EXPECT_EQ(PhysicsObject().centerOfMass(), Vector2d::zero);
    // The callback refers to the local string, so it has to be taken out before the test ends.
    Engine::Log::SetCallback({});
    EXPECT_EQ(logged, "Can't divide by zero");
}

TEST(PhysicsObject, TurnsTheShortWayRound) {
    PhysicsObject object;
    Particle& origin = object.AddParticle({1, 1}, 1);
    Particle& arm = object.AddParticle({0, 1.1}, 1);
    object.SetCoordinateFrameDefines(&origin, &arm);
    // Seen from the origin the arm goes from (-1, 0.1) to (-1, -0.1), across the half turn. The
    // short way is 2 * atan(0.1) = 0.1993, which in 0.1 seconds makes 1.993; a plain difference of
    // the angles would give about -60.8.
    for (const double y : {0.9, 1.1}) {  // across the angle where atan2 jumps, to and fro
        arm.position.y = y;
        object.UpdateTransform();
        object.AfterPhysicsStep(0.1);
        EXPECT_NEAR(object.angularVelocity, y < 1 ? 1.993 : -1.993, 0.001);
    }
    // With both points in one place there is no direction to take an angle from. The velocity
    // still follows the origin: from x = 1 to 3 in 0.1 seconds is 20.
    origin.position = arm.position = {3, 1};
    object.UpdateTransform();
    object.AfterPhysicsStep(0.1);
    EXPECT_NEAR(object.velocity.x, 20, 1e-9);
}

TEST(PhysicsObject, MultipliesStiffnessAndDampingByKind) {
    PhysicsObject object;
    Particle& a = object.AddParticle({0, 0}, 1);
    Particle& b = object.AddParticle({1, 0}, 1);
    const auto& spring = object.Add<ConstraintSpring>(a, b, 10);
    const auto& damped = object.Add<ConstraintSpringDamped>(a, b, 10, 10);
    const auto& damper = object.Add<ConstraintDamper>(a, b, 10);
    const auto& asymmetric = object.Add<ConstraintAsymmetricDamper>(a, b, 10, 10);
    const auto& rim = object.Add<ConstraintStickDamper>(a, b, 10);
    // A damper's stiffness counts as damping, so it is tripled and not doubled. The asymmetric
    // damper and the stick damper keep their values under both calls.
    object.MultiplyConstraintStiffness(2);
    object.MultiplyConstraintDamping(3);
    EXPECT_EQ(spring.stiffness, 20);
    EXPECT_EQ(damped.stiffness, 20);
    EXPECT_EQ(damped.damping, 30);
    EXPECT_EQ(damper.stiffness, 30);
    EXPECT_EQ(asymmetric.shorteningDamping, 10);
    EXPECT_EQ(rim.stiffness, 10);
}

TEST(Force, PushesWithItsMagnitudeInItsDirection) {
    PhysicsObject object;
    Particle& particle = object.AddParticle({0, 0}, 2);
    Force& force = object.AddForce<Force>(particle);
    // Clears the acceleration first, so that the result is what this one call brings. Multiplying
    // by the weight turns it back into a force.
    const auto applied = [&] {
        particle.acceleration = {};
        object.ApplyForces();
        return particle.acceleration * particle.weight;
    };
    force.SetMagnitude(10);
    EXPECT_EQ(applied(), Vector2d::zero) << "no direction yet";
    force.SetDirection({3, 4});
    // The direction is brought to length one: (3, 4) / 5 * 10 = (6, 8).
    EXPECT_LT((applied() - Vector2d(6, 8)).length(), 1e-12);
    force.SetMagnitude(5);
    EXPECT_LT((applied() - Vector2d(3, 4)).length(), 1e-12);

    // The force works once more and then loses both magnitude and direction, so a new magnitude
    // alone doesn't revive it.
    force.applyOnce = true;
    EXPECT_LT((applied() - Vector2d(3, 4)).length(), 1e-12);
    EXPECT_EQ(applied(), Vector2d::zero);
    force.SetMagnitude(5);
    EXPECT_EQ(applied(), Vector2d::zero) << "the direction is gone, too";
    object.RemoveForce(force);
    EXPECT_TRUE(object.forces().empty());
}

TEST(Torque, PushesSidewaysCounterClockwise) {
    const Particle center;
    // The push is the magnitude divided by the distance: 2 at distance 1, and 1 at distance 2. At
    // distance 0 there is no sideways direction, and the particle must be left alone rather than
    // get a NaN.
    for (const double distance : {1.0, 2.0, 0.0}) {
        Particle particle({distance, 0}, 1);
        Torque torque(particle, center);
        torque.magnitude = 2;
        torque.Apply();
        EXPECT_EQ(particle.acceleration, Vector2d(0, distance > 0 ? 2 / distance : 0));
        EXPECT_EQ(center.acceleration, Vector2d::zero);
    }
}
