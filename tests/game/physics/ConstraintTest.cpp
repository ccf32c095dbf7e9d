/*
 * Puts particles and wheels in a chosen state, calls Satisfy for one substep on a single
 * constraint and compares the positions with values worked out by hand. Constraints act on the
 * particles they were made with, and sticks and springs take their length from the distance at
 * that moment, so the tests make the constraint first and then move a particle to create an error.
 * Where dampers are tested, the old position supplies the speed that they work on.
 */
#include "game/physics/Constraint180.h"
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintFloor.h"
#include "game/physics/ConstraintHoleshotDevice.h"
#include "game/physics/ConstraintPosition.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/physics/ConstraintStartGate.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"

#include <functional>
#include <numbers>

#include <gtest/gtest.h>

using namespace VerletPhysics;

namespace {

constexpr double dt = 1.0 / 1020;

// A particle of weight 1 at the origin and one of weight 3 to its right.
struct Pair {
    Particle light{{0, 0}, 1};
    Particle heavy{{2, 0}, 3};
    // Sets the old position as well, so that the heavy particle has no speed and a damped spring
    // corrects nothing but the length.
    void Place(double distance) { heavy.position = heavy.oldPosition = {distance, 0}; }
};

}  // namespace

// What is left of a wrong length after one substep, for every kind of stick and spring.
TEST(ConstraintStick, CorrectsItsLengthByKind) {
    // The part of its error that a spring of stiffness 36 corrects in one substep, about 0.035.
    constexpr double part = 36 * dt;
    struct Case {
        const char* kind;
        std::function<std::unique_ptr<ConstraintStick>(Particle&, Particle&)> make;
        double shareWhenLong, shareWhenShort;
    };
    // The class is passed as a value because a call cannot easily name the template argument of a
    // lambda. Arguments left out fall to the defaults of the constructor, so the row "spring" also
    // checks that the default stiffness is 36.
    const auto make = []<class T, class... Arguments>(std::type_identity<T>, Arguments... arguments) {
        return [=](Particle& a, Particle& b) { return std::make_unique<T>(a, b, arguments...); };
    };
    const Case cases[] = {
        {"stick", make(std::type_identity<ConstraintStick>()), 1, 1},
        {"rope", make(std::type_identity<ConstraintStick>(), Acts::WhenLonger), 1, 0},
        {"strut", make(std::type_identity<ConstraintStick>(), Acts::WhenShorter), 0, 1},
        {"dummy", make(std::type_identity<ConstraintDummyStick>()), 0, 0},
        {"spring", make(std::type_identity<ConstraintSpring>()), part, part},
        {"pulling", make(std::type_identity<ConstraintSpring>(), 36, Acts::WhenLonger), part, 0},
        {"pushing", make(std::type_identity<ConstraintSpring>(), 36, Acts::WhenShorter), 0, part},
        {"damped", make(std::type_identity<ConstraintSpringDamped>(), 36, 0), part, part},
        {"damped pulling", make(std::type_identity<ConstraintSpringDamped>(), 36, 0, Acts::WhenLonger), part,
         0},
        {"damped pushing", make(std::type_identity<ConstraintSpringDamped>(), 36, 0, Acts::WhenShorter), 0,
         part},
    };
    for (const Case& test : cases) {
        for (const double distance : {3.0, 1.0}) {
            Pair pair;
            const auto stick = test.make(pair.light, pair.heavy);
            pair.Place(distance);
            stick->Satisfy(dt);
            // The shares are opposite to the weights: the light particle takes 3/4 and the heavy
            // one 1/4. A stick drawn out to 3 moves them to 0.75 and 2.75, which is a length of 2
            // again. A rope pushed together to 1 leaves both in place.
            const double moved = (distance - 2) * (distance > 2 ? test.shareWhenLong : test.shareWhenShort);
            EXPECT_NEAR(pair.light.position.x, moved * 0.75, 1e-12) << test.kind << distance;
            EXPECT_NEAR(pair.heavy.position.x, distance - moved * 0.25, 1e-12) << test.kind << distance;
        }
    }
}

TEST(ConstraintStick, KeepsTheWeightsThatItWasMadeWithWhereDampersFollow) {
    Pair pair;
    ConstraintStick stick(pair.light, pair.heavy);
    ConstraintDamper damper(pair.light, pair.heavy, 1 / dt);
    // The stick has already fixed its shares, so even this weight does not stop the light particle
    // from moving by 0.75.
    pair.light.SetWeight(1e9);
    pair.Place(3);
    stick.Satisfy(dt);
    EXPECT_NEAR(pair.light.position.x, 0.75, 1e-12);

    // Assigning keeps the particle at its address, so the damper made above works on the new
    // weight.
    pair.light = Particle({0, 0}, 1e9);
    pair.heavy.position = {3, 0};
    pair.heavy.oldPosition = {2, 0};
    damper.Satisfy(dt);
    EXPECT_NEAR(pair.light.position.x, 0, 1e-6);
    // The heavy particle moved by 1 and damping * dt is 1, so it loses 1 divided by its weight of
    // 3. The other one is too heavy to move noticeably.
    EXPECT_NEAR(pair.heavy.position.x, 3 - 1.0 / 3, 1e-12);
}

TEST(ConstraintStick, SlowsMotionAlongItsLineOnly) {
    for (const Vector2d& motion : {Vector2d(0.1, 0), Vector2d(-0.1, 0), Vector2d(0, 0.001)}) {
        Particle still({0, 0}, 1);
        Particle moving({2, 0}, 1);
        // Without stiffness there is only damping, and 0.25 / dt passes a quarter of the speed
        // along the line to the other particle: 0.1 becomes 0.075 and 0.025. Motion across the
        // line is left as it is.
        ConstraintSpringDamped spring(still, moving, 0, 0.25 / dt);
        moving.oldPosition = moving.position - motion;
        spring.Satisfy(dt);
        EXPECT_NEAR(moving.motion().x, motion.x * 0.75, 1e-12);
        EXPECT_NEAR(still.motion().x, motion.x * 0.25, 1e-12);
        EXPECT_NEAR(moving.motion().y, motion.y, 1e-6);
        // Both particles now have the same motion, so the distance does not change and there is
        // nothing to damp.
        still.oldPosition = {-0.1, -0.2};  // together
        moving.oldPosition = moving.position - still.motion();
        const Vector2d before = moving.position;
        spring.Satisfy(dt);
        EXPECT_NEAR(moving.position.x, before.x, 1e-12);
    }
}

TEST(ConstraintDamper, TellsShorteningFromLengthening) {
    for (const double motion : {-0.1, 0.1}) {
        Particle still({0, 0}, 1);
        Particle moving({2, 0}, 1);
        moving.oldPosition.x -= motion;
        // The moving particle is on the right, so -0.1 shortens the distance and uses the first
        // damping, which drags the other by -0.01. With 0.1 the second one drags it by 0.02.
        ConstraintAsymmetricDamper(still, moving, 0.1 / dt, 0.2 / dt).Satisfy(dt);
        EXPECT_NEAR(still.position.x, motion * (motion < 0 ? 0.1 : 0.2), 1e-12);
    }
}

// Two particles at one point have no direction: nothing may become a not-a-number.
TEST(Constraints, LeaveParticlesAtOnePointAlone) {
    Particle a({1, 1}, 1);
    Particle b({1, 1}, 2);
    Particle c({1, 1}, 2);
    // Gives b a speed, so that the dampers have a relative motion but no direction to measure it
    // along.
    b.oldPosition = {0, 0};
    ConstraintStick stick(a, b);
    ConstraintSpringDamped spring(a, b, 10, 10);
    ConstraintDamper damper(a, b, 10);
    ConstraintAsymmetricDamper asymmetric(a, b, 10, 10);
    ConstraintStickDamper rim(a, b, 10);
    Constraint180 joint(a, c, b);
    for (IConstraint* constraint :
         {static_cast<IConstraint*>(&stick), static_cast<IConstraint*>(&spring),
          static_cast<IConstraint*>(&damper), static_cast<IConstraint*>(&asymmetric),
          static_cast<IConstraint*>(&rim), static_cast<IConstraint*>(&joint)})
        constraint->Satisfy(dt);
    // A not-a-number is unequal to everything, so this comparison would also notice one.
    for (const Particle* particle : {&a, &b, &c}) EXPECT_EQ(particle->position, Vector2d(1, 1));
}

TEST(Constraint180, KeepsTheMiddleRightOfTheLine) {
    Particle from({0, 0}, 1), middle({1, -1}, 1), to({4, 0}, 1);
    Constraint180 joint(from, middle, to);
    EXPECT_FALSE(joint.isActive);
    joint.Satisfy(dt);
    EXPECT_EQ(middle.position, Vector2d(1, -1));
    // Now left of the way from (0, 0) to (4, 0), where the joint puts the middle back on the
    // nearest point of the line. On the right side, as before, it does nothing.
    middle.position = {1, 1};
    joint.Satisfy(dt);
    EXPECT_EQ(middle.position, Vector2d(1, 0));
    EXPECT_EQ(to.position, Vector2d(4, 0));
}

TEST(ConstraintPosition, PinsAndFences) {
    Particle particle({5, 0}, 1);
    ConstraintPosition({1, 2}, particle).Satisfy(dt);
    EXPECT_EQ(particle.position, Vector2d(1, 2));
    // The pin moves the place but not the old position, so the jump remains as motion.
    EXPECT_EQ(particle.oldPosition, Vector2d(5, 0));
    // With true the wall is an upper limit for x, with false a lower one: 1 is brought down to 0,
    // -1 changes nothing, and 3 pushes the particle up to 3.
    ConstraintVerticalWall(0, particle, true).Satisfy(dt);
    EXPECT_EQ(particle.position.x, 0);
    ConstraintVerticalWall(-1, particle, false).Satisfy(dt);
    EXPECT_EQ(particle.position.x, 0);
    ConstraintVerticalWall(3, particle, false).Satisfy(dt);
    EXPECT_EQ(particle.position.x, 3);
}

TEST(ConstraintFloor, ThrowsParticlesAndWheelsBack) {
    Particle particle({0, -1}, 1);
    particle.oldPosition = {0, 1};
    Wheel wheel("wheel");
    wheel.Init({0, 0.5}, 1, 1, 1);
    wheel.center->oldPosition.y = 1.5;
    ConstraintFloor floor(0);
    floor.particles = {&particle};
    floor.wheels = {&wheel};
    floor.Satisfy(dt);
    // The fall from 1 to -1 becomes a rise from -1 to 1.01, so the speed is turned around.
    EXPECT_EQ(particle.position.y, 1.01);
    EXPECT_EQ(particle.oldPosition.y, -1);
    EXPECT_EQ(wheel.position().y, 1.5);
    EXPECT_NEAR(wheel.angle, -0.1, 1e-12);
}

TEST(ConstraintHoleshotDevice, LetsGoByItselfOnceItMay) {
    Pair pair;
    ConstraintHoleshotDevice device(pair.light, pair.heavy);
    pair.Place(1);
    device.Satisfy(dt);
    EXPECT_TRUE(device.isActive);
    device.releasable = true;
    // Being releasable is not enough: at 1.8 the device still holds, and at 1.7 it lets go.
    pair.Place(1.8);
    device.Satisfy(dt);
    EXPECT_TRUE(device.isActive);
    pair.Place(1.7);
    device.Satisfy(dt);
    EXPECT_FALSE(device.isActive);
}

namespace {

// A gate whose foot stands at the origin, the bar pointing to the left; both wheels start far away.
struct Gate {
    explicit Gate(double degrees) : constraint({0, 0}, 2, degrees * std::numbers::pi / 180, front, rear) {
        front.Init({-100, 0}, 1, 0.8, 1);
        rear.Init({-200, 0}, 1.5, 0.8);
    }
    double degrees() const { return constraint.angle * 180 / std::numbers::pi; }
    Wheel front{"front"};
    ParticleWheel rear{"rear"};
    // Must stay below the wheels: members are initialised in the order of declaration, and the
    // constructor is handed both wheels.
    ConstraintStartGate constraint;
};

void PutWheel(Gate& gate, const Vector2d& place) {
    gate.front.center->position = place;
    // The wheel comes from the left with a speed of 0.1 per substep, towards the foot of the gate.
    gate.front.center->oldPosition = place - Vector2d(0.1, 0);
}

}  // namespace

TEST(ConstraintStartGate, IsPushedUpByAWheelAndStopsItAtTheTop) {
    Gate gate(40);
    gate.constraint.Satisfy(dt);
    EXPECT_FALSE(gate.constraint.isStuck());

    // Straight below the bar's middle, nearer than its radius: the bar comes to rest on the wheel.
    const Vector2d along(-std::cos(0.7), std::sin(0.7));
    const Vector2d below(-std::sin(0.7), -std::cos(0.7));
    // The radius is 0.8, so the wheel overlaps the bar by 0.1. Resting on it, the bar stands at
    // about 46 degrees, within the bounds below.
    PutWheel(gate, along + below * 0.7);
    gate.constraint.Satisfy(dt);
    EXPECT_GT(gate.degrees(), 40);
    EXPECT_LT(gate.degrees(), 50);
    EXPECT_TRUE(gate.constraint.isStuck());
    // One step without a new touch keeps the gate stuck, and the second one frees it.
    gate.constraint.BeforePhysicsStep(17 * dt);
    EXPECT_TRUE(gate.constraint.isStuck());
    gate.constraint.BeforePhysicsStep(17 * dt);
    EXPECT_FALSE(gate.constraint.isStuck());

    // Here the bar would have to rise to about 80 degrees, which is more than it can. It stops at
    // its greatest angle and the wheel has to give way.
    PutWheel(gate, along + below * 0.2);
    gate.constraint.Satisfy(dt);
    EXPECT_EQ(gate.constraint.angle, ConstraintStartGate::maxAngle);
    EXPECT_EQ(gate.front.center->motion(), Vector2d::zero) << "stands dead against the bar";
    const Vector2d normal(-std::sin(ConstraintStartGate::maxAngle), -std::cos(ConstraintStartGate::maxAngle));
    // The wheel has been moved out until its centre is one radius away from the line of the bar.
    EXPECT_NEAR(normal.Dot(gate.front.position()), 0.8, 1e-12);

    gate.constraint.UpdateAngle(0);
    // The centre is just 0.5 below the flat bar, so the two overlap, but a gate that lies at 0 is
    // not lifted again.
    PutWheel(gate, {-1, -0.5});
    gate.constraint.Satisfy(dt);
    EXPECT_EQ(gate.constraint.angle, 0) << "open";
}

TEST(ConstraintStartGate, SlidesItsTipAlongAWheel) {
    Gate gate(40);
    const Vector2d tip(-2 * std::cos(gate.constraint.angle), 2 * std::sin(gate.constraint.angle));
    // The centre lies beyond the end of the bar and about 0.51 from the tip, so the tip is inside
    // the wheel while the middle of the bar is not below it.
    PutWheel(gate, tip + Vector2d(-0.5, -0.1));
    const Vector2d before = gate.front.position();
    gate.constraint.Satisfy(dt);
    EXPECT_TRUE(gate.constraint.isStuck());
    EXPECT_NE(gate.constraint.angle, 40 * std::numbers::pi / 180);
    // Below the greatest angle the bar alone gives way, so the wheel must be exactly where it was.
    EXPECT_EQ(gate.front.position(), before);
}
