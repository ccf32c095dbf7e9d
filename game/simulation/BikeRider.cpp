/*
 * Builds the rider from ten weighted points and hangs him on the frame's handlebar, footrest, fork
 * and rear axle. Sticks form his limbs, while six springs, the benders, set his pose: Lean only
 * changes their rest lengths and the solver then moves the body. Constraints that must give way in
 * a crash are gathered in deactivateOnCrash, which LetGo switches off for ReleaseFeet, Crash and
 * OnViolentSpinning, and Reset switches on again.
 */
#include "game/simulation/BikeRider.h"

#include "game/physics/Constraint180.h"
#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/simulation/BikeFrame.h"

#include <algorithm>

using namespace VerletPhysics;

namespace {

constexpr double weightShares = 42;  // of all ten points
// Split by SetRelativeAssWeight; the constructor starts with 10 for the ass and 21 for the
// shoulder.
constexpr double assAndShoulderShares = 31;

constexpr std::array xKeys{-0.7, -0.5, -0.3, 0.0, 0.15, 0.5};
constexpr std::array yKeys{-0.2, 0.2};

// The lengths of the benders for each lean: by x key, then y key.
constexpr double benderKeyFrames[6][2][6] = {
    {{1.85, 1.18, 2.37, 2.5, 2.5, 2.63}, {1.85, 3.21, 1.96, 2.87, 2.5, 2.93}},
    {{1.84, 0.95, 2.16, 2.07, 2.07, 2.6}, {1.84, 0.93, 2.16, 2.07, 2.07, 3.13}},
    {{1.69, 1.0, 1.86, 1.45, 1.45, 2.41}, {1.97, 1.49, 1.57, 2.1, 2.1, 3.03}},
    {{1.37, 0.97, 1.29, 1.45, 1.45, 2.07}, {1.97, 1.49, 1.24, 1.95, 1.95, 3.14}},
    {{1.55, 0.99, 0.79, 1.5, 1.25, 2.14}, {1.92, 1.39, 0.59, 1.42, 1.42, 2.88}},
    {{2.73, 1.06, 0.47, 1.5, 1.78, 2.36}, {1.96, 1.33, 0.3, 1.5, 1.5, 2.64}},
};

// The pair of keys around a value, and how far it lies between them.
struct Bracket {
    size_t index;
    double share;
};
template <size_t count>
Bracket FindBracket(const std::array<double, count>& keys, double value) {
    // The value must not lie below the first key, or the subtraction wraps round and the last pair
    // is chosen. The cap serves a value on the last key: 0.5 in xKeys gives 6 - 1 = 5, cut to 4,
    // with a share of 1. A value of 0.075 gives index 3 and a share of 0.5.
    const auto above = std::upper_bound(keys.begin(), keys.end(), value);
    const size_t index = std::min(static_cast<size_t>(above - keys.begin()) - 1, count - 2);
    return {index, (value - keys[index]) / (keys[index + 1] - keys[index])};
}

}  // namespace

BikeRider::BikeRider(const Vector2d& position, double riderWeight, BikeFrame& frame, double xScale,
                     double yScale)
    : PhysicsObject("Rider"), initialDamp(damp), fullWeight(riderWeight), benderScale(xScale / 0.03) {
    const auto addAt = [&](const Vector2d& place, double relativeWeight) {
        return &AddParticle(place, relativeWeight * riderWeight / weightShares);
    };
    const auto add = [&](double x, double y, double relativeWeight) {
        return addAt(position + Vector2d(x * xScale, y * yScale), relativeWeight);
    };
    // The frame must be built before the rider, since its handlebar decides where the hands start.
    const Vector2d grip = frame.handlebar->position + Vector2d(0.1 * xScale, 0.1 * yScale);
    rightHand = addAt(grip, 0.5);
    leftHand = addAt(grip, 0.5);
    rightElbow = add(82, 105, 1.5);
    leftElbow = add(82, 105, 1.5);
    shoulder = add(66, 125, 21);
    ass = add(37, 86, 10);
    rightKnee = add(64, 66, 3);
    leftKnee = add(64, 66, 3);
    rightFoot = add(64, 38, 1);
    leftFoot = add(64, 38, 1);

    // The order in which these are added is the order in which they are solved.
    const auto letsGo = [this](auto& constraint) -> auto& {
        // Only constraints passed through here end with LetGo. The limbs are added without it, so
        // the body stays in one piece in a crash.
        deactivateOnCrash.push_back(&constraint);
        return constraint;
    };
    const auto limb = [this](const char* limbName, Particle& from, Particle& to) {
        Add<ConstraintStick>(from, to).name = limbName;
    };
    letsGo(Add<Constraint180>(*leftFoot, *leftKnee, *ass));
    letsGo(Add<Constraint180>(*rightFoot, *rightKnee, *ass));
    letsGo(Add<Constraint180>(*shoulder, *ass, *rightKnee));
    letsGo(Add<Constraint180>(*shoulder, *ass, *leftKnee));
    keepActiveOnViolentSpinning = &letsGo(Add<ConstraintSpring>(*rightHand, *frame.handlebar));
    footRestHolders.push_back(&letsGo(Add<ConstraintSpring>(*rightFoot, *frame.footrest)));
    letsGo(Add<ConstraintSpring>(*leftHand, *frame.handlebar));
    footRestHolders.push_back(&letsGo(Add<ConstraintSpring>(*leftFoot, *frame.footrest)));
    // With no rest length the springs draw the feet right onto the footrest instead of keeping the
    // distance they were built at.
    for (ConstraintSpring* holder : footRestHolders) holder->restLength = 0;
    bailOutPusher = &Add<ConstraintSpringDamped>(*ass, *frame.footrest, riderWeight * 8.75 * 0.1,
                                                 riderWeight * 4, Acts::WhenShorter);
    // Once ReleaseFeet turns it on, it pushes the ass off the footrest until they are 1.5 times
    // the built distance apart.
    bailOutPusher->restLength *= 1.5;
    bailOutPusher->isActive = false;

    limb("RightLowerArm", *rightHand, *rightElbow);
    limb("RightUpperArm", *rightElbow, *shoulder);
    limb("LeftLowerArm", *leftHand, *leftElbow);
    limb("LeftUpperArm", *leftElbow, *shoulder);
    limb("Torso", *ass, *shoulder);
    limb("RightThigh", *rightKnee, *ass);
    limb("RightCalf", *rightFoot, *rightKnee);
    limb("LeftThigh", *leftKnee, *ass);
    limb("LeftCalf", *leftFoot, *leftKnee);

    const auto keepsApart = [&](Particle& from, Particle& to) -> ConstraintStick& {
        return letsGo(
            Add<ConstraintSpringDamped>(from, to, riderWeight * 10, riderWeight * 4, Acts::WhenShorter));
    };
    // Set outright, not scaled from the built distance: an xScale of 0.03 gives 0.918 here and 1.7
    // for the fork below.
    keepsApart(*ass, *frame.rearAxle).restLength = xScale * 51 * 0.6;
    keepsApart(*shoulder, *frame.footrest).restLength *= 0.7;
    letsGo(Add<ConstraintSpring>(*ass, *frame.fork, riderWeight * 10, Acts::WhenShorter)).restLength =
        xScale * 56.666666666666664;
    letsGo(Add<Constraint180>(*shoulder, *rightElbow, *rightHand));
    letsGo(Add<Constraint180>(*shoulder, *leftElbow, *leftHand));
    Add<ConstraintStick>(*shoulder, *rightHand, Acts::WhenShorter).restLength *= 0.2;
    Add<ConstraintStick>(*shoulder, *leftHand, Acts::WhenShorter).restLength *= 0.2;
    assDamper = &Add<ConstraintDamper>(*ass, *frame.rearAxle, 40);

    const double bend = riderWeight * 0.375;
    const double slow = riderWeight * 4;
    const auto bender = [&](Particle& from, Particle& to, double stiffness, double damping) {
        return &letsGo(Add<ConstraintSpringDamped>(from, to, stiffness, damping));
    };
    // The order must match the columns of benderKeyFrames, because Lean pairs the two by index.
    benders[0] = bender(*rightFoot, *ass, bend, slow);
    benders[1] = bender(*rightHand, *shoulder, bend, slow);
    benders[2] = bender(*rightHand, *ass, bend, slow);
    benders[3] = bender(*rightKnee, *frame.fork, bend * 0.1, slow);
    benders[4] = bender(*leftKnee, *frame.fork, bend * 0.1, slow);
    benders[5] = bender(*shoulder, *frame.fork, bend * 0.15, slow * 1.5);

    originParticle = ass;
}

void BikeRider::Lean(double xLean, double yLean) {
    const Bracket x = FindBracket(xKeys, std::clamp(xLean, -0.5, 0.5));
    const Bracket y = FindBracket(yKeys, std::clamp(yLean, -0.2, 0.2));
    for (size_t i = 0; i < numberOfBenders; ++i) {
        const auto at = [&](size_t yIndex) {
            const double from = benderKeyFrames[x.index][yIndex][i];
            return from + (benderKeyFrames[x.index + 1][yIndex][i] - from) * x.share;
        };
        const double lower = at(y.index);
        benders[i]->restLength = (lower + (at(y.index + 1) - lower) * y.share) * benderScale;
    }
}

// Moves no points, and keeps what SetAssDamper and SetRelativeAssWeight have set.
void BikeRider::Reset() {
    for (IConstraint* constraint : deactivateOnCrash) constraint->isActive = true;
    for (ConstraintSpring* holder : footRestHolders) holder->restLength = 0;
    bailOutPusher->isActive = false;
    damp = initialDamp;
    Lean(0, 0);
}

Vector2d BikeRider::spineDirection() const {
    return (shoulder->position - ass->position).normalized();
}

void BikeRider::SetAssDamper(double damping) {
    assDamper->stiffness = damping;
}

// Shifts weight between ass and shoulder while their sum stays at 31 shares, so the rider's total
// does not change: 12 for the ass leaves 19 for the shoulder. The argument must lie between 0 and
// 31, or one weight is no longer positive.
void BikeRider::SetRelativeAssWeight(double relativeAssWeight) {
    ass->SetWeight(fullWeight * relativeAssWeight / weightShares);
    shoulder->SetWeight(fullWeight * (assAndShoulderShares - relativeAssWeight) / weightShares);
}

void BikeRider::LetGo() {
    for (IConstraint* constraint : deactivateOnCrash) constraint->isActive = false;
}

void BikeRider::ReleaseFeet() {
    LetGo();
    bailOutPusher->isActive = true;
}

void BikeRider::Crash(double crashDamp) {
    LetGo();
    // LetGo does not reach the pusher, so a push begun by ReleaseFeet has to be ended here.
    bailOutPusher->isActive = false;
    damp = crashDamp;
}

void BikeRider::OnViolentSpinning() {
    LetGo();
    // Must follow LetGo, which has just switched this spring off too; now the right hand alone
    // holds on to the handlebar.
    keepActiveOnViolentSpinning->isActive = true;
}
