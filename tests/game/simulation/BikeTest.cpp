/*
 * Steps a simulated bike over plain ground and checks its crashes, forces, wheels, timers and
 * rider. `Ride` moves it with given controls for a number of steps, 60 to the second, while
 * `UpdatePhysics` makes a single one. Particles keep their motion as the difference between their
 * present and old position, so moving a bike means moving both. Some tests switch off the
 * constraints to bring it into a shape that it would not keep by itself.
 */
#include "game/physics/ConstraintCollisionObject.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/Force.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/BikeRider.h"
#include "tests/game/simulation/RideTest.h"

#include <limits>

using namespace VerletPhysics;

namespace {

class BikeTest : public RideTest {
protected:
    // The frame's forces are those of boost (2), air drag (3) and lean controller (2).
    const Force& ForceAt(size_t index) { return static_cast<const Force&>(*bike.frame->forces()[index]); }

    // Makes one step and returns what the forces from one index to another do together.
    struct Effect {
        double force = 0;
        double torque = 0;  // about the centre of mass
    };
    // Takes the forces from `first` up to but not including `end`. The arms are measured before
    // the step, since it moves the particles and the centre of mass, and the forces are read after
    // it, when they have been worked out.
    Effect EffectOf(size_t first, size_t end) {
        std::vector<Vector2d> arms;
        for (size_t i = first; i < end; ++i) arms.push_back(ForceAt(i).target->position - bike.centerOfMass);
        bike.UpdatePhysics(step);
        Effect effect;
        for (size_t i = first; i < end; ++i) {
            const Vector2d force = ForceAt(i).direction().normalized() * ForceAt(i).magnitude();
            // Adds up sizes, not vectors, so it is the total force as long as the forces point the
            // same way.
            effect.force += ForceAt(i).magnitude();
            // The cross product in two dimensions: an arm of (2, 0) and a force of (0, 3) give 2 *
            // 3 - 0 * 0 = 6, which turns anticlockwise.
            effect.torque += arms[i - first].x * force.y - arms[i - first].y * force.x;
        }
        return effect;
    }

    // Turns the bike inside out, which breaks both suspensions, or back. Nothing holds it together then.
    void Mirror() {
        for (const auto& object : bike.physicsObjects())
            for (const auto& particle : object->particles())
                particle->position.x = particle->oldPosition.x = -particle->position.x;
    }
    void FallApart(int steps) {
        for (int i = 0; i < steps; ++i) {
            // Set again before every step, because it holds for one step.
            bike.noConstraintSatisfactionThisFrame = true;
            bike.UpdatePhysics(step);
        }
    }
};

}  // namespace

TEST_F(BikeTest, KnowsHowMuchRoomItTakes) {
    const Engine::Bounds box = bike.bounds();
    EXPECT_NEAR(box.min.y, 0, 0.2) << "stands on the ground";
    EXPECT_FLOAT_EQ(box.max.y, static_cast<float>(bike.rider->shoulder->position.y));
    EXPECT_NEAR(box.size().x, Bike::width(), 0.2);
    EXPECT_FLOAT_EQ(PhysicsScale::rearWheelRadius(), 0.33147448f);
    EXPECT_FLOAT_EQ(PhysicsScale::frontWheelRadius(), 0.35633507f);
}

TEST_F(BikeTest, FallsThroughTheGroundWithoutCollisions) {
    bike.SetCollisionActive(false);
    Ride({}, 20);
    EXPECT_LT(bike.rearWheel->position().y, 0);
}

TEST_F(BikeTest, CrashesOnceWhenTheRiderTouchesTheGround) {
    Ride({.throttle = true, .leanLeft = true}, 60);
    EXPECT_FALSE(bike.isCrashing);
    EXPECT_TRUE(bike.isFrontWheelInAir);
    // The first second lifts the front wheel, and the next one throws the bike over.
    Ride({.throttle = true, .leanLeft = true}, 60);
    EXPECT_TRUE(bike.isCrashing);
    EXPECT_TRUE(bike.frameCollision->isActive);

    const Vector2d place = bike.crashPosition;
    EXPECT_NEAR(place.x, bike.centerOfMass.x, 10);
    // Ten more seconds on the ground must not count as another crash, which would move the place
    // of the first.
    Ride({.throttle = true}, 600);
    EXPECT_TRUE(bike.isCrashing);
    EXPECT_EQ(bike.crashPosition, place);

    physics.Respawn({50, 0});
    EXPECT_FALSE(bike.isCrashing);
    EXPECT_FALSE(bike.frameCollision->isActive);
    Ride({.throttle = true}, 120);
    EXPECT_FALSE(bike.isCrashing);
    EXPECT_GT(SpeedOf(physics), 5);
}

TEST_F(BikeTest, BoostsForOneStepWithTheStrongestRequest) {
    bike.SetBoostMagnitude(300);
    // The weaker request comes last and must not replace the stronger one.
    bike.SetBoostMagnitude(200);
    const Effect effect = EffectOf(0, 2);
    EXPECT_NEAR(effect.force, 300, 1e-9);
    // Both forces together push through the centre of mass, so a boost does not turn the bike.
    EXPECT_NEAR(effect.torque, 0, 1e-6);
    EXPECT_EQ(EffectOf(0, 2).force, 0);
}

TEST_F(BikeTest, AirDragActsThroughTheCentreOfMass) {
    Ride({.throttle = true}, 300);
    bike.airDragCoefficient = 0.5;
    // Read before the step, which works out the drag from this velocity and then changes it.
    const double speedSquared = bike.frame->velocity.lengthSquared();
    const Effect effect = EffectOf(2, 5);
    EXPECT_NEAR(effect.force, 0.5 * speedSquared, 1e-6);
    EXPECT_NEAR(effect.torque, 0, 1e-6);
    // The bike rides to the right, so drag points to the left.
    EXPECT_LT(ForceAt(2).direction().x, 0);

    bike.frame->velocity = {};
    EXPECT_EQ(EffectOf(2, 5).force, 0);
}

TEST_F(BikeTest, LosesAWheelAfterASecondWithABrokenSuspension) {
    // High enough that the fall does not end on the ground during the test.
    bike.SetPositionFromRearWheel({100, 500});
    Mirror();
    // Broken time adds up over interruptions: 40 + 19 = 59 steps are just under a second, and two
    // more go beyond it. The 60 whole steps between neither count nor clear what came before.
    FallApart(40);
    Mirror();
    FallApart(60);
    Mirror();
    FallApart(19);
    EXPECT_FALSE(bike.isWheelLost);
    FallApart(2);
    EXPECT_TRUE(bike.isWheelLost);
    EXPECT_FALSE(bike.frame->rearShock->isActive || bike.frame->frontForkSpring->isActive);

    physics.Respawn({100, 0});
    EXPECT_FALSE(bike.isWheelLost);
    EXPECT_TRUE(bike.frame->rearShock->isActive && bike.frame->frontForkSpring->isActive);
}

// It would whirl and fly like nothing on earth.
TEST_F(BikeTest, LosesASoftWheelThatHasFolded) {
    bike.SetPositionFromRearWheel({100, 500});
    FallApart(1);
    EXPECT_FALSE(bike.isWheelLost);
    // Moves the hub up by 0.7 of the radius, so 0.3 of it is left to the top of the rim. Without
    // constraints nothing pulls it back before the check.
    bike.rearWheel->center->Shift({0, 0.7 * Bike::rearWheelRadius});
    FallApart(1);
    EXPECT_TRUE(bike.isWheelLost);
}

TEST_F(BikeTest, ThrowsOffWhoIsShotAway) {
    // The same kind of push is harmless at 1e4 and throws the rider off at 1e5, so the limit lies
    // between them.
    for (const auto& [push, isTooHard] : {std::pair(1e4, false), {1e5, true}}) {
        bike.SetBoostMagnitude(push);
        bike.UpdatePhysics(step);
        EXPECT_EQ(bike.isCrashing, isTooHard);
    }
}

TEST_F(BikeTest, KnowsHowLongItHasBeenInTheAir) {
    Ride({}, 60);
    const Vector2d place = bike.rearWheel->position();
    // Off the ground, but so near to it that the wheels still count as on it.
    bike.SetPositionFromRearWheel(place + Vector2d(0, 0.05));
    bike.UpdatePhysics(step);
    EXPECT_EQ(bike.rearWheelInAirForTime, 0);
    EXPECT_EQ(bike.frontWheelInAirForTime, 0);

    bike.SetPositionFromRearWheel(place + Vector2d(0, 20));
    for (int i = 1; i <= 20; ++i) {
        bike.UpdatePhysics(step);
        EXPECT_NEAR(bike.frontWheelInAirForTime, i * step, 1e-9);
        // A wheel's timer starts with the first step in the air, but the bike counts as airborne
        // after more than 0.2 seconds. The 20 steps are a third of a second and cover both sides
        // of that.
        EXPECT_EQ(bike.isAirborne, bike.airborneForTime > 0.2);
    }
    EXPECT_TRUE(bike.isAirborne && bike.isFrontWheelInAir && bike.isRearWheelInAir);
    EXPECT_EQ(bike.groundedForTime, 0);
}

TEST_F(BikeTest, KeepsItsMotionWhenItIsMoved) {
    Ride({.throttle = true}, 120);
    // One particle of the rider stands for the whole bike. Were the old positions left behind, the
    // move would look like a huge speed.
    const Vector2d motion = bike.rider->ass->motion();
    bike.SetPositionFromRearWheel({10, 5});
    EXPECT_EQ(bike.rearWheel->position(), Vector2d(10, 5));
    EXPECT_NEAR(bike.rider->ass->motion().x, motion.x, 1e-12);
}

TEST_F(BikeTest, RunsIntoTheEndGateWithItsWheelsAlone) {
    struct GatedGround : PlainGround {
        using PlainGround::PlainGround;
        std::optional<EndGate> endGate() const override { return EndGate{{30, 5}, {1, 5}}; }
    };
    const GatedGround gated(std::vector<float>(500));
    PlayerPhysics& stopped = MakeBike(gated);
    Ride(stopped, {.throttle = true}, 400);
    // Without the gate, this long a ride would carry the wheel well past it.
    EXPECT_LT(PhysicsScale::ToMetres(stopped.bike->frontWheel->position()).x, 29.1f);

    const size_t count = stopped.bike->frame->constraints().size();
    stopped.bike->SetEndgateCollision({0, 0}, {1, -1});
    // The frame gets no constraint for the gate, so the wheels are what stops the bike.
    EXPECT_EQ(stopped.bike->frame->constraints().size(), count);
}

TEST_F(BikeTest, RiderBendsWithTheLean) {
    BikeRider& rider = *bike.rider;
    // Finds the spring between two particles, in this order of its ends. When there is none, the
    // result is not a number, which fails every comparison below.
    const auto bender = [&](const Particle* from, const Particle* to) {
        for (const auto& constraint : rider.constraints())
            if (const auto* spring = dynamic_cast<const ConstraintSpringDamped*>(constraint.get()))
                if (spring->particle0 == from && spring->particle1 == to) return spring->restLength;
        return std::numeric_limits<double>::quiet_NaN();
    };
    const struct {
        double x, y;
        double footToSeat, handToSeat, shoulderToFork;
    } cases[]{
        {0, 0, 1.67, 1.265, 2.605},    {0.5, 0.2, 1.96, 0.3, 2.64}, {2, 1, 1.96, 0.3, 2.64},
        {-0.5, -0.2, 1.84, 2.16, 2.6}, {-3, -3, 1.84, 2.16, 2.6},   {-0.4, 0.2, 1.905, 1.865, 3.08},
    };
    for (const auto& each : cases) {
        rider.Lean(each.x, each.y);
        EXPECT_NEAR(bender(rider.rightFoot, rider.ass), each.footToSeat, 1e-12) << each.x;
        EXPECT_NEAR(bender(rider.rightHand, rider.ass), each.handToSeat, 1e-12) << each.x;
        EXPECT_NEAR(bender(rider.shoulder, bike.frame->fork), each.shoulderToFork, 1e-12) << each.x;
    }
}
