/*
 * Builds the chassis as six weighted points tied to the two wheel centres, which it only points
 * to, so they must exist first and outlive it. Sticks keep the points in shape, while damped
 * springs and one-sided limits let the axles travel. The constructor sorts suspension constraints
 * into a rear and a front list; losing a wheel switches its list off and Reset switches both on
 * again.
 */
#include "game/simulation/BikeFrame.h"

#include "game/physics/ConstraintDamper.h"
#include "game/physics/ConstraintHoleshotDevice.h"
#include "game/physics/ConstraintSpringDamped.h"
#include "game/simulation/BikePhysicsSettings.h"

using namespace VerletPhysics;

BikeFrame::BikeFrame(const Vector2d& position, Particle& rearWheelCenter, Particle& frontWheelCenter,
                     double xScale, double yScale, double frameWeight, double lengthFactor)
    : PhysicsObject("Frame"), rearAxle(&rearWheelCenter), frontAxle(&frontWheelCenter), initialDamp(damp) {
    const auto add = [&](double x, double y, double relativeWeight) {
        // The shares below add up to 7.5, so the six points together weigh frameWeight. Another
        // point would need this sum raised by its share.
        constexpr double totalWeightSum = 7.5;
        return &AddParticle(position + Vector2d(x * xScale, y * yScale),
                            relativeWeight * frameWeight / totalWeightSum);
    };
    footrest = add(66, 48, 1.5);
    handlebar = add(109, 100.5, 0.5);
    fork = add(129, 50, 1.5);
    forkHelper = add(92, 12, 1.5);
    rearDamperAttachment = add(67, 48, 1.25);
    rearDamperAnchor = add(0, 85, 1.25);
    // Both positions move together, because a Verlet step reads their difference as speed and the
    // anchor would start with a jerk.
    rearDamperAnchor->position.x = rearDamperAnchor->oldPosition.x = rearAxle->position.x - 5 * xScale;

    // The order in which these are added is the order in which they are solved.
    constexpr double mechanicConstant = 23.0 / 13;
    // A frameWeight of 6.5 gives 11.5, and so a fork spring with stiffness 2.75 and damping 46,
    // the defaults of BikePhysicsSettings.
    const double strength = frameWeight * mechanicConstant;
    rearDriveStick = &Add<ConstraintStick>(*rearDamperAttachment, *rearAxle);
    Add<ConstraintStick>(*footrest, *rearDamperAnchor);
    Add<ConstraintStick>(*rearDamperAnchor, *handlebar);
    rearShock = &Add<ConstraintSpringDamped>(*rearAxle, *rearDamperAnchor, 2.5, 54);
    rearShock->restLength *= lengthFactor;
    Add<ConstraintStick>(*footrest, *fork);
    Add<ConstraintStick>(*fork, *handlebar);
    Add<ConstraintStick>(*footrest, *handlebar);
    Add<ConstraintStick>(*rearDamperAttachment, *handlebar);
    Add<ConstraintStick>(*rearDamperAttachment, *fork);
    Add<ConstraintStick>(*rearDamperAttachment, *footrest);
    Add<ConstraintStick>(*rearDamperAttachment, *rearDamperAnchor);
    Add<ConstraintStick>(*footrest, *forkHelper);
    Add<ConstraintStick>(*forkHelper, *fork);
    frontDriveStick = &Add<ConstraintStick>(*forkHelper, *frontAxle);
    forkHelpDamper = &Add<ConstraintDamper>(*forkHelper, *frontAxle, strength * 13);
    minDistFront =
        &Add<ConstraintSpringDamped>(*frontAxle, *fork, strength * 152.5, strength * 11.5, Acts::WhenShorter);
    // Kept before the cut, since the settings give a share of the full length. Taken afterwards, a
    // share of 0.3 would become 0.09.
    minDistFrontOriginalLength = minDistFront->restLength;
    minDistFront->restLength *= 0.3;
    Add<ConstraintStick>(*frontAxle, *fork, Acts::WhenLonger).restLength *= 1.2;
    frontForkSpring =
        &Add<ConstraintSpringDamped>(*frontAxle, *fork, strength * 0.2391304347826087, strength * 4);
    holeshotDevice = &Add<ConstraintHoleshotDevice>(*frontAxle, *fork);
    holeshotDevice->restLength *= 0.5;
    Add<ConstraintDummyStick>(*frontAxle, *handlebar).name = "Fork";
    maxDistRear = &Add<ConstraintSpringDamped>(*rearAxle, *rearDamperAnchor, strength * 8.5, strength * 8.5,
                                               Acts::WhenLonger);
    maxDistRear->restLength *= 1.05;
    minDistRear = &Add<ConstraintSpringDamped>(*rearAxle, *rearDamperAnchor, strength * 1.5, strength * 3.5,
                                               Acts::WhenShorter);
    minDistRearOriginalLength = minDistRear->restLength;
    minDistRear->restLength *= 0.6;

    // The swing arm is in neither list, nor is the stick that stops the fork at 1.2 times its
    // length, so both still hold a lost wheel.
    rearSuspensionSticks = {rearShock, maxDistRear, minDistRear};
    frontSuspensionSticks = {frontDriveStick, forkHelpDamper, frontForkSpring, holeshotDevice};
    originParticle = rearDamperAttachment;
    orientationParticle = rearDamperAnchor;
}

// Assigns and never multiplies the current lengths, so repeated calls do not add up. The bottom
// lengths are shares of the built ones; the others are absolute.
void BikeFrame::SetPhysicsSettings(const BikePhysicsSettings& settings) {
    const auto set = [](ConstraintSpringDamped& spring, double damping, double stiffness, double restLength) {
        spring.damping = damping;
        spring.stiffness = stiffness;
        spring.restLength = restLength;
    };
    set(*rearShock, settings.rearDamping, settings.rearStiffness, settings.rearShockLength);
    set(*frontForkSpring, settings.frontDamping, settings.frontStiffness, settings.frontForkLength);
    set(*minDistRear, settings.rearBottomDamping, settings.rearBottomStiffness,
        settings.rearBottomRestLength * minDistRearOriginalLength);
    set(*minDistFront, settings.frontBottomDamping, settings.frontBottomStiffness,
        settings.frontBottomRestLength * minDistFrontOriginalLength);
    holeshotDevice->restLength = settings.holeShotLength;
}

bool BikeFrame::IsRearSuspensionBroken() const {
    // The sign of the cross product tells on which side of the line the axle lies, however the
    // bike is turned. An arm of (-50, -20) and a line of (-40, 37) give -2650, intact; an arm of
    // (-40, 45) gives 320, broken.
    const Vector2d arm = rearAxle->position - rearDamperAttachment->position;
    const Vector2d line = rearDamperAnchor->position - rearDamperAttachment->position;
    return arm.x * line.y - arm.y * line.x > 0;
}

bool BikeFrame::IsFrontSuspensionBroken() const {
    // The fork lies ahead of its pivot, so the intact side is the positive one here. Exactly on
    // the line counts as intact in both tests.
    const Vector2d arm = frontAxle->position - forkHelper->position;
    const Vector2d line = fork->position - forkHelper->position;
    return arm.x * line.y - arm.y * line.x < 0;
}

void BikeFrame::LoseRearWheel() {
    for (IConstraint* constraint : rearSuspensionSticks) constraint->isActive = false;
}

void BikeFrame::LoseFrontWheel() {
    for (IConstraint* constraint : frontSuspensionSticks) constraint->isActive = false;
}

// Leaves the particles' positions and the tuned spring values as they are.
void BikeFrame::Reset() {
    damp = initialDamp;
    for (IConstraint* constraint : rearSuspensionSticks) constraint->isActive = true;
    for (IConstraint* constraint : frontSuspensionSticks) constraint->isActive = true;
}
