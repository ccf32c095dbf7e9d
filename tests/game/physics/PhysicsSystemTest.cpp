/*
 * Checks how a PhysicsSystem takes its objects through a step: forces once at the start, then 17
 * substeps of 1/1020 second in which constraints are solved, then the values derived from the
 * result. The fixture holds one rod under a gravity of 10, and tests add objects or change the rod
 * before stepping. One test writes the plain order of a step out by hand and compares it with the
 * system's own on two bikes. The last ones cover resetting and turning, which both make the next
 * step leave out the constraints.
 */
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintStick.h"
#include "game/physics/Force.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/PhysicsSystem.h"
#include "game/simulation/Bike.h"

#include <numbers>
#include <string>

#include <gtest/gtest.h>

using namespace VerletPhysics;

namespace {

// Two particles on a stick that start without speed.
struct Rod : PhysicsObject {
    // The weights 1 and 3 put the centre of mass at x + 0.75, which the expected centres below
    // build on.
    explicit Rod(double x)
        : PhysicsObject("rod"), left(AddParticle({x, 0}, 1)), right(AddParticle({x + 1, 0}, 3)) {
        Add<ConstraintStick>(left, right);
    }
    double length() const { return (right.position - left.position).length(); }
    Particle& left;
    Particle& right;
};

class PhysicsSystemTest : public testing::Test {
protected:
    PhysicsSystemTest() { system.SetGravity({0, -10}); }
    PhysicsSystem system;
    Rod& rod = system.AddPhysicsObject(std::make_unique<Rod>(0));
};

}  // namespace

TEST_F(PhysicsSystemTest, StepsASixtiethOfASecondWhateverTimeIsGiven) {
    Rod& other = system.AddPhysicsObject(std::make_unique<Rod>(10));
    EXPECT_EQ(system.weight, 1);
    // The time given makes no difference: each call moves on by 17 substeps, which is 1/60 second.
    // The centre is (0.75 + 10.75) / 2 = 5.75, and the weight of 1 from before the first step
    // becomes 4 + 4.
    for (const double time : {0.0, 5.0}) {
        system.UpdatePhysics(time);
        EXPECT_NEAR(system.centerOfMass.x, 5.75, 1e-9);
        EXPECT_EQ(system.weight, 8);
    }
    // 34 substeps from rest: each adds the same speed.
    EXPECT_NEAR(rod.left.position.y, -10 * (34 * 35 / 2) / (1020.0 * 1020), 1e-6);
    EXPECT_NEAR(other.length(), 1, 1e-9);

    // A paused system keeps the derived centre as well as the particles.
    system.isPaused = true;
    const Vector2d center = system.centerOfMass;
    const Vector2d place = rod.left.position;
    system.UpdatePhysics(1);
    EXPECT_EQ(system.centerOfMass, center);
    EXPECT_EQ(rod.left.position, place);
}

TEST_F(PhysicsSystemTest, TakesObjectsInTurnInEverySubstep) {
    struct Witness : IConstraint {
        Witness(std::string& notes, char name) : notes(notes), name(name) {}
        void Satisfy(double) override { notes += name; }
        std::string& notes;
        char name;
    };
    std::string notes;
    PhysicsObject& second = system.AddPhysicsObject(std::make_unique<PhysicsObject>("second"));
    second.AddParticle({0, 0}, 1);
    // This constraint is added before the rod's, but the rod is the earlier object, so 'a' still
    // comes first in each of the 17 substeps.
    second.Add<Witness>(notes, 'b');
    rod.Add<Witness>(notes, 'a');
    system.UpdatePhysics(0);
    std::string expected;
    for (int i = 0; i < 17; ++i) expected += "ab";
    EXPECT_EQ(notes, expected);

    EXPECT_TRUE(system.RemovePhysicsObject(second));
    EXPECT_FALSE(system.RemovePhysicsObject(second));
}

// A step solves things in another order than one would read. The numbers must be those of the plain order.
TEST(PhysicsSystem, SolvesFasterWithTheSameResult) {
    std::vector<float> heights(2000);
    for (size_t i = 0; i < heights.size(); ++i) heights[i] = std::sin(static_cast<float>(i) * 0.15f) * 0.6f;
    const CollisionHeightMap ground(heights, {0.5, 1});
    Bike planned({5, 1}, ground);
    Bike plain({5, 1}, ground);
    for (Bike* bike : {&planned, &plain}) {
        bike->SaveInitialState();
        bike->Reset({0, 0});
        // Reset leaves this flag set, which would make the planned bike skip the constraints in
        // its first step. The hand-written steps don't go through UpdatePhysics, so the two bikes
        // would part at once.
        bike->noConstraintSatisfactionThisFrame = false;
    }
    // Throttle and brake are given anew in every step; 150 steps of drive and 50 of braking make
    // the bike meet varied loads.
    for (int step = 0; step < 1200; ++step) {
        for (Bike* bike : {&planned, &plain}) {
            if (step % 200 < 150)
                bike->rearWheel->SetThrottleAmount(-40);
            else
                bike->rearWheel->SetBrake(5000);
        }
        // The qualified name runs the base class's step even if Bike has one of its own, since
        // that is what the loops below spell out.
        planned.PhysicsSystem::UpdatePhysics(0);

        // The acceleration is set to gravity before the forces are applied; the other way round it
        // would overwrite them.
        for (const auto& object : plain.physicsObjects()) {
            object->BeforePhysicsStep(1.0 / 60);
            object->SetAccelerationOnAllParticles(object->gravity);
            object->ApplyForces();
        }
        for (int i = 0; i < 17; ++i) plain.SatisfyConstraints();
        for (const auto& object : plain.physicsObjects()) {
            object->UpdateTransform();
            object->AfterPhysicsStep(1.0 / 60);
        }
        // The positions must be equal to the last bit, since a rounding difference from a changed
        // order would grow over the steps.
        for (size_t i = 0; i < 4; ++i)
            for (size_t j = 0; j < plain.physicsObjects()[i]->particles().size(); ++j)
                ASSERT_EQ(planned.physicsObjects()[i]->particles()[j]->position,
                          plain.physicsObjects()[i]->particles()[j]->position)
                    << step;
    }
    // Without a crash in the run, the comparison would not cover the crashed state.
    EXPECT_TRUE(planned.isCrashing) << "went through a crash as well";
    EXPECT_GT(planned.rearWheel->position().x, 20);
}

TEST_F(PhysicsSystemTest, AppliesForcesOnceForTheWholeStep) {
    system.SetGravity({0, 0});
    Force& force = rod.AddForce<Force>(rod.right, Vector2d(1, 0), true);
    force.SetMagnitude(4);  // on four units of weight
    system.UpdatePhysics(0);
    // Force 4 on weight 4 is an acceleration of 1, held through all 17 substeps. From 0.75 the
    // centre moves by (1 + 2 + ... + 17) = 153 times 1/1020 squared.
    EXPECT_NEAR(system.centerOfMass.x, 0.75 + (17 * 18 / 2) / (1020.0 * 1020), 1e-8);
    const double speed = 17 / 1020.0;
    system.UpdatePhysics(0);
    system.UpdatePhysics(0);
    // Motion is the way covered per substep, so times 1020 it is a speed. Two steps later it is
    // still 17/1020, so the force was not applied again.
    EXPECT_NEAR((rod.left.motion().x + 3 * rod.right.motion().x) / 4 * 1020, speed, 1e-5);
}

TEST_F(PhysicsSystemTest, ComesBackToItsInitialStateAndSkipsTheConstraintsOnce) {
    system.SaveInitialState();
    for (int i = 0; i < 30; ++i) system.UpdatePhysics(0);
    rod.left.SetWeight(7);
    // The saved places are shifted by (100, 50): the right particle goes from (1, 0) to (101, 50).
    // Old positions go along, which leaves the rod at rest, and the changed weight is restored
    // too.
    system.ResetToInitialState({100, 50});
    EXPECT_EQ(rod.left.position, Vector2d(100, 50));
    EXPECT_EQ(rod.right.oldPosition, Vector2d(101, 50));
    EXPECT_EQ(rod.left.weight, 1);

    rod.right.Shift({1, 0});  // tears at the stick
    // The first step after a reset leaves the constraints out, so the torn rod keeps its length of
    // 2. The next step solves them again and pulls it back to 1.
    system.UpdatePhysics(0);
    EXPECT_NEAR(rod.length(), 2, 1e-9);
    system.UpdatePhysics(0);
    EXPECT_NEAR(rod.length(), 1, 1e-9);
}

TEST_F(PhysicsSystemTest, TurnsAroundAPointAndKeepsVelocities) {
    rod.right.oldPosition = rod.right.position - Vector2d(1, 0);
    // A quarter turn about (2, 0) takes the left particle from (-2, 0) beside that point to (0,
    // -2), which is (2, -2). The motion (1, 0) isn't turned with it.
    system.SetRotation({2, 0}, std::numbers::pi / 2);
    EXPECT_NEAR(rod.left.position.x, 2, 1e-12);
    EXPECT_NEAR(rod.left.position.y, -2, 1e-12);
    EXPECT_NEAR(rod.right.motion().x, 1, 1e-12);
    EXPECT_NEAR(rod.right.motion().y, 0, 1e-12);
    EXPECT_TRUE(system.noConstraintSatisfactionThisFrame);
}
