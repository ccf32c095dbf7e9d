/*
 * Simulates a motocross bike with its rider as particles, joined by constraints. The constructor
 * builds wheels, frame and rider and hangs all contacts on the frame. Each UpdatePhysics sets the
 * forces, runs the physics step and then reads the result: damage to the suspension, the progress
 * of a crash and the time on the ground or in the air. A crash begins when the rider touches
 * something, a wheel is lost or the speed jumps, and it lasts until Reset, which also arms the
 * rider's contact again.
 */
#include "game/simulation/Bike.h"

#include "game/physics/ConstraintCollisionObject.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ConstraintHoleshotDevice.h"
#include "game/physics/Force.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Quad.h"
#include "game/physics/Wheel.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/BikeRider.h"
#include "game/simulation/PhysicsScale.h"

#include <utility>

using namespace VerletPhysics;

namespace {

constexpr double scale = 0.03;               // from the drawing of frame and rider to physics units
constexpr double airborneAfter = 0.2;        // seconds without contact
constexpr double loseWheelsAfterTime = 1.0;  // seconds with a broken suspension
constexpr double hardestPush = 15;           // m/s gained in a step; the game's own tracks give 1.2

// In metres per second.
double SpeedOf(const Bike& bike) {
    // Adds up momentum and divides it by the whole weight, so movements within the bike cancel
    // out: two equal particles that fly apart equally fast add nothing.
    Vector2d momentum;
    for (const auto& object : bike.physicsObjects())
        for (const auto& particle : object->particles()) momentum += particle->motion() * particle->weight;
    return momentum.length() / bike.weight / PhysicsSystem::maximumTimeStep *
           double{PhysicsScale::verlet2Meters};
}

}  // namespace

// Comes to 0.9 and 0.75, so the axles lie about 3.354 apart; width() adds both radii to that.
const Vector2d Bike::rearWheelRelativePosition(30 * scale, 25 * scale);
const Vector2d Bike::frontWheelRelativePosition(4.254, 0.735);

double Bike::width() {
    return (frontWheelRelativePosition - rearWheelRelativePosition).length() + rearWheelRadius +
           frontWheelRadius;
}

Bike::Bike(const Vector2d& position, const ICollisionStructure& ground) : structure(&ground) {
    // The order matters: the frame is built on the centres of both wheels, and the rider on the
    // frame.
    rearWheel = &AddPhysicsObject(std::make_unique<ParticleWheel>("RearWheel"));
    rearWheel->Init(position + rearWheelRelativePosition, 1.5, rearWheelRadius);
    frontWheel = &AddPhysicsObject(std::make_unique<Wheel>("FrontWheel"));
    frontWheel->Init(position + frontWheelRelativePosition, 1.5, frontWheelRadius, 0.1);
    frame = &AddPhysicsObject(std::make_unique<BikeFrame>(position, *rearWheel->center, *frontWheel->center,
                                                          scale, scale, 6.5, 1.0));
    rearWheel->SetThrottleParticle(*frame->rearDamperAttachment);
    frontWheel->driveStick = frame->frontDriveStick;

    const auto addForce = [this](Particle* target) {
        // The direction is only a start value; ApplyBoost and ApplyAirDrag set direction and
        // magnitude anew.
        return &frame->AddForce<Force>(*target, Vector2d(1, 0));
    };
    boostForces = {addForce(frame->forkHelper), addForce(frame->handlebar)};
    airDragForces = {addForce(frame->rearDamperAnchor), addForce(frame->forkHelper),
                     addForce(frame->handlebar)};

    rider = &AddPhysicsObject(std::make_unique<BikeRider>(position, 8, *frame, scale, scale));

    // The frame solves all contacts, behind its own constraints.
    std::vector<Particle*> riderParticles;
    // The feet take no part in contacts while he rides. Crash adds them and Reset takes them out
    // again.
    for (const auto& particle : rider->particles())
        if (particle.get() != rider->leftFoot && particle.get() != rider->rightFoot)
            riderParticles.push_back(particle.get());
    riderParticles.reserve(rider->particles().size());  // a crash adds the feet
    riderCollision = &frame->Add<ConstraintCollisionParticles>(*rider, std::move(riderParticles), ground);
    riderCollision->elasticity = 0.5;
    riderCollision->friction = 0.2;
    frameCollision = &frame->Add<ConstraintCollisionObject>(*frame, ground);
    // The frame touches the ground only after a crash; until then the wheels carry the bike.
    frameCollision->isActive = false;
    rearWheelCollision = &frame->Add<ConstraintCollisionParticleWheel>(*rearWheel, ground, 0.8, 86);
    frontWheelCollision = &frame->Add<ConstraintCollisionWheel>(*frontWheel, ground, 0.8, 0.5, 0);
}

Bike::~Bike() = default;

void Bike::UpdatePhysics(double tpf) {
    timeSinceLastReset += tpf;
    if (timeSinceLastReset > 0.5) frame->holeshotDevice->releasable = true;
    // Forces have to be set before the physics step, which uses them.
    if (forcesEnabled) {
        ApplyBoost();
        ApplyAirDrag();
    }
    // Taken before the step, to be compared with the speed after it. Going from 10 to 26 m/s is a
    // gain of 16 and ends in a crash, while a sudden stop gives a negative value and does not.
    const double speed = SpeedOf(*this);
    PhysicsSystem::UpdatePhysics(tpf);
    // Comes before the check for a lost wheel below, so that losing one leads to a crash in the
    // same step.
    UpdateSuspensionDamage(tpf);
    if (isCrashing) UpdateCrash(tpf);
    UpdateContacts(tpf);
    // Steep edges can squeeze a bike until it shoots away, and what is left of a broken one can fly.
    if (isWheelLost || SpeedOf(*this) - speed > hardestPush) Crash();
}

// The times add up and are cleared by Reset alone: 0.6 seconds of broken suspension and another
// 0.5 later cost the wheel. A rear wheel that has folded is lost without any delay.
void Bike::UpdateSuspensionDamage(double tpf) {
    if (frame->IsRearSuspensionBroken()) {
        rearSuspensionBeenBrokenFor += tpf;
        if (rearSuspensionBeenBrokenFor > loseWheelsAfterTime) LoseRearWheel();
    }
    if (frame->IsFrontSuspensionBroken()) {
        frontSuspensionBeenBrokenFor += tpf;
        if (frontSuspensionBeenBrokenFor > loseWheelsAfterTime) LoseFrontWheel();
    }
    if (rearWheel->isFolded()) LoseRearWheel();
    if (isWheelLost) wheelLostForTime += tpf;
}

// A tumbling rider is slowed, the harder the faster he is, until he lies still.
void Bike::UpdateCrash(double tpf) {
    timeSinceRiderCrash += tpf;
    rider->damp = 0.99999;
    // The limits below apply to the squared speed times the step. With a step of 1/60 second, the
    // strong damping begins above a squared speed of 5 and the weak one above 3. Neither applies
    // in the first 0.05 seconds of a crash.
    const double speedSquared = rider->velocity.lengthSquared();
    if (speedSquared < 0.0005)
        riderBeenLayingStillForTime += tpf;
    else if (timeSinceRiderCrash > 0.05 && speedSquared * tpf > 1.0 / 12)
        rider->damp = 0.9899;
    else if (timeSinceRiderCrash > 0.05 && speedSquared * tpf > 0.05)
        rider->damp = 0.9999;
    else
        riderBeenLayingStillForTime = 0;
}

void Bike::UpdateContacts(double tpf) {
    const bool isInContact = riderCollision->isInContact || frameCollision->isInContact ||
                             frontWheelCollision->isInContact || rearWheelCollision->isInContact;
    // One of the two times is always zero: any contact, even of the rider, ends the time in the
    // air, and the first step without one ends the time on the ground.
    airborneForTime = isInContact ? 0 : airborneForTime + tpf;
    groundedForTime = isInContact ? groundedForTime + tpf : 0;

    // A wheel also counts as down when it hovers just above the ground. With a radius of 0.5 the
    // search reaches 0.55 below the centre, which is 0.05 beyond the rim.
    const bool isFrontDown = frontWheelCollision->isInContact ||
                             IsParticleNearGround(*frontWheel->center, 1.1 * frontWheel->radius);
    const bool isRearDown =
        rearWheelCollision->isInContact || IsParticleNearGround(*rearWheel->center, 1.1 * rearWheel->radius);
    frontWheelInAirForTime = isFrontDown ? 0 : frontWheelInAirForTime + tpf;
    rearWheelInAirForTime = isRearDown ? 0 : rearWheelInAirForTime + tpf;

    // The flags wait for more than 0.2 seconds, so a hop of 0.15 seconds over a bump does not
    // count as a jump.
    isRearWheelInAir = rearWheelInAirForTime > airborneAfter;
    isAirborne = airborneForTime > airborneAfter;
    isFrontWheelInAir = frontWheelInAirForTime > airborneAfter;
}

bool Bike::IsParticleNearGround(const Particle& particle, double howNear) const {
    IntersectionResult result;
    // Looks straight down from the centre of the particle. Only whether something is hit matters,
    // so the details of the hit are dropped.
    return structure->IntersectSegment(particle.position, particle.position - Vector2d(0, howNear), result);
}

void Bike::SetBoostMagnitude(double magnitude) {
    // Several requests before a step do not add up; the strongest wins. After 3, 5 and 4 the boost
    // is 5.
    boostMagnitude = std::max(boostMagnitude, magnitude);
}

// Spreads the boost over two points such that it does not turn the bike.
void Bike::ApplyBoost() {
    // Takes the request and clears it, so a boost lasts for one step and has to be asked for
    // again.
    const double magnitude = std::exchange(boostMagnitude, 0);
    for (Force* force : boostForces) force->SetMagnitude(0);
    if (magnitude <= 0) return;

    const Vector2d direction = frame->frontAxle->position - frame->rearAxle->position;
    const Vector2d across = direction.perpendicular();
    // Distances from the centre of mass, measured across the line between the axles. Their common
    // scale does not matter, because only their ratio is used.
    const double lever0 = std::abs((boostForces[0]->target->position - centerOfMass).Dot(across));
    const double lever1 = std::abs((boostForces[1]->target->position - centerOfMass).Dot(across));
    if (lever0 + lever1 == 0) return;
    for (Force* force : boostForces) force->SetDirection(direction);
    // Each point gets the share of the other's lever. With levers of 1 and 3 on opposite sides and
    // a boost of 8, the forces are 6 and 2: both turn with a strength of 6, against each other,
    // and together they still push with 8.
    boostForces[0]->SetMagnitude(lever1 / (lever0 + lever1) * magnitude);
    boostForces[1]->SetMagnitude(lever0 / (lever0 + lever1) * magnitude);
}

// Air drag grows with the square of the speed. It is spread over three points such that it acts through the
// centre of mass: the two that lie farthest apart across the wind balance it out.
void Bike::ApplyAirDrag() {
    for (Force* force : airDragForces) force->SetMagnitude(0);
    const double speedSquared = frame->velocity.lengthSquared();
    // A bike at rest has no direction for the wind, and its drag would be zero anyway.
    if (speedSquared == 0) return;

    const Vector2d direction = -frame->velocity;
    const Vector2d across = direction.perpendicular().normalized();
    std::array<double, 3> lever;
    // Signed, unlike the levers of the boost: the sign tells on which side of the centre of mass a
    // point lies.
    for (size_t i = 0; i < 3; ++i) lever[i] = (airDragForces[i]->target->position - centerOfMass).Dot(across);
    const double spread01 = std::abs(lever[1] - lever[0]);
    const double spread02 = std::abs(lever[2] - lever[0]);
    const double spread12 = std::abs(lever[2] - lever[1]);
    size_t p = 0, q = 1, middle = 2;
    if (spread12 > spread02 && spread12 > spread01)
        p = 1, q = 2, middle = 0;
    else if (spread02 > spread12 && spread02 > spread01)
        p = 0, q = 2, middle = 1;
    const double spread = lever[q] - lever[p];
    // If no two points lie apart across the wind, the forces cannot be balanced and the division
    // below would fail, so there is no drag in this step.
    if (spread == 0) return;

    const double drag = speedSquared * airDragCoefficient;
    // The middle point takes a third, and the outer two share the rest so that the turning effects
    // cancel. With levers of -1, 0.5 and 2 and a drag of 9, the forces are 4.5, 3 and 1.5: they
    // add up to 9, and -4.5 + 1.5 + 3 is 0.
    airDragForces[middle]->SetMagnitude(drag / 3);
    airDragForces[p]->SetMagnitude(drag * (2 * lever[q] + lever[middle]) / (3 * spread));
    airDragForces[q]->SetMagnitude(-drag * (2 * lever[p] + lever[middle]) / (3 * spread));
    for (Force* force : airDragForces) force->SetDirection(direction);
}

void Bike::OnCollisionWithRider() {
    Crash();
    // The first contact is enough; Reset sets the callback again.
    riderCollision->callOnCollision = nullptr;
}

void Bike::Crash() {
    // Without this check a second cause would add the feet twice, start the times anew and move
    // the place of the crash.
    if (isCrashing) return;
    isCrashing = true;
    timeSinceRiderCrash = riderBeenLayingStillForTime = 0;
    crashPosition = centerOfMass;
    riderCollision->AddParticle(*rider->rightFoot);
    riderCollision->AddParticle(*rider->leftFoot);
    frameCollision->isActive = true;
}

void Bike::Reset(const Vector2d& atPosition, double angle) {
    wheelLostForTime = rearSuspensionBeenBrokenFor = frontSuspensionBeenBrokenFor = 0;
    timeSinceRiderCrash = riderBeenLayingStillForTime = 0;
    isCrashing = isWheelLost = false;

    // Also runs when there was no crash and the feet were never added.
    riderCollision->RemoveParticle(*rider->rightFoot);
    riderCollision->RemoveParticle(*rider->leftFoot);
    // The constructor leaves this callback unset, so a new bike needs a Reset before a contact of
    // the rider can make it crash.
    riderCollision->callOnCollision = [this](const IntersectionResult&) { OnCollisionWithRider(); };
    frameCollision->isActive = false;

    // Puts all particles back at the new place first; the rotation then turns the finished pose
    // around that same point.
    ResetToInitialState(atPosition);
    if (angle != 0) SetRotation(atPosition, angle);
    for (Force* force : boostForces) force->SetMagnitude(0);
    for (Force* force : airDragForces) force->SetMagnitude(0);
    frontWheel->Reset();
    rearWheel->Reset();
    frame->Reset();
    rider->Reset();
    // UpdatePhysics allows the release again once more than half a second has passed since the
    // reset.
    frame->holeshotDevice->releasable = false;
    timeSinceLastReset = 0;
}

// The bike's own pointer has to change together with those of the contacts, as the search for
// nearby ground uses it. All of them only point to the ground, so it must outlive its use here.
void Bike::SetCollisionStructure(const ICollisionStructure& ground) {
    structure = &ground;
    for (ConstraintCollisionObject* collision :
         {static_cast<ConstraintCollisionObject*>(riderCollision), frameCollision,
          static_cast<ConstraintCollisionObject*>(rearWheelCollision),
          static_cast<ConstraintCollisionObject*>(frontWheelCollision)})
        collision->collisionStructure = &ground;
}

void Bike::SetEndgateCollision(const Vector2d& topLeft, const Vector2d& bottomRight) {
    if (endgate) {
        // The contacts already refer to this quad, so it is moved and not replaced. A second pair
        // of contacts is never added.
        endgate->Set(topLeft, bottomRight);
        return;
    }
    endgate = std::make_unique<Quad>(topLeft, bottomRight);
    frontWheelEndgateCollision = &frame->Add<ConstraintCollisionWheel>(*frontWheel, *endgate, 0.9, 0.95, 0);
    rearWheelEndgateCollision = &frame->Add<ConstraintCollisionParticleWheel>(*rearWheel, *endgate, 1, 1);
}

void Bike::SetCollisionActive(bool isActive) {
    // Concerns the wheels on the ground only; their contacts with the end gate stay as they are.
    frontWheelCollision->isActive = rearWheelCollision->isActive = isActive;
}

Engine::Bounds Bike::bounds() const {
    Engine::Bounds box;
    for (const PhysicsObject* body : {static_cast<PhysicsObject*>(rider), static_cast<PhysicsObject*>(frame)})
        for (const auto& particle : body->particles())
            box.Enclose(Engine::Vector3(Engine::Vector2(particle->position), 0));
    const auto enclose = [&](const auto& wheel) {
        // A wheel is enclosed as a square around its centre: a radius of 0.5 gives a box of 1 by
        // 1, without depth.
        const Engine::Vector2 size(static_cast<float>(wheel.radius * 2));
        box.Enclose(Engine::Bounds::FromCentre({Engine::Vector2(wheel.position()), 0}, {size, 0}));
    };
    enclose(*rearWheel);
    enclose(*frontWheel);
    return box;
}

void Bike::SetPositionFromRearWheel(const Vector2d& position) {
    // One offset for all particles moves the bike as a whole and keeps its pose.
    const Vector2d offset = position - rearWheel->position();
    for (const auto& object : physicsObjects())
        for (const auto& particle : object->particles()) particle->Shift(offset);
    noConstraintSatisfactionThisFrame = true;
}

void Bike::LoseRearWheel() {
    frame->LoseRearWheel();
    // UpdatePhysics turns this flag into a crash and counts the time since the loss.
    isWheelLost = true;
}

void Bike::LoseFrontWheel() {
    frame->LoseFrontWheel();
    isWheelLost = true;
}
