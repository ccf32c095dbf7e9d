/*
 * Runs one bike on a level's ground, from the controls to the picture of it that others see.
 * HandleInput turns the controls into switches on the engine, brakes and gyro; UpdatePhysics ticks
 * these three and then has the base class move the bodies. UpdateMaterial writes grip and rolling
 * resistance into the wheels, and MakeSnapshot converts the result to metres relative to the start
 * line. The settings worked out from the equipped parts feed nearly all of this. Init has to come
 * before the controls, steps, snapshots and respawns, as it creates the bike they work on.
 */
#include "game/simulation/PlayerPhysics.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/DebugLines.h"
#include "engine/math/Portable.h"
#include "engine/math/Scalar.h"
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ConstraintHoleshotDevice.h"
#include "game/physics/Force.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/BikeRider.h"
#include "game/simulation/Brakes.h"
#include "game/simulation/EngineTorqueFunction.h"
#include "game/simulation/Gyro.h"
#include "game/simulation/LevelGround.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerSnapshot.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace VerletPhysics;

ENGINE_TYPE(PlayerPhysics)

namespace {

constexpr double step = Engine::Clock::fixedStep;
// Init runs this many steps twice, before and after it turns the bike to the slope; Respawn runs
// them once.
constexpr int settlingSteps = 20;

// Degrees from -180 to 180, counter-clockwise from the x axis. The value jumps where the line
// points straight back, so differences between two such angles have to be wrapped.
float AngleOf(const Vector2d& from, const Vector2d& to) {
    const Engine::Vector2 way(to - from);
    return static_cast<float>(Engine::Atan2(way.y, way.x)) * (180 / std::numbers::pi_v<float>);
}

}  // namespace

// Constructor and destructor stand here because the header only declares the classes behind the
// unique_ptr members, and deleting those needs the full types.
PlayerPhysics::PlayerPhysics() = default;
PlayerPhysics::~PlayerPhysics() = default;

void PlayerPhysics::Init(const LevelGround& newLevel, bool activateHoleshot) {
    if (isInitialized) return;
    activateHoleshotOnRespawn = activateHoleshot;
    // Only the address is kept, and UpdateMaterial reads through it later, so the level must live
    // until UpdateLevel names another.
    level = &newLevel;
    BuildGround();
    SetupBike();
    PlaceEndGate();
    SetSettings();

    isInitialized = true;  // or the settling steps would do nothing
    // The bike finds its rest without forces. They come back only after its state has been saved.
    bike->forcesEnabled = false;
    for (int i = 0; i < settlingSteps; ++i) UpdatePhysics(step);
    // The first round lets the wheels come to rest, as the slope is measured from their positions;
    // the second lets the bike rest again after the turn.
    SettleOnSlope();
    for (int i = 0; i < settlingSteps; ++i) UpdatePhysics(step);
    bike->SaveInitialState();
    bike->forcesEnabled = true;
    bike->Reset(Vector2d::zero);  // it was built at the origin
    bike->frame->holeshotDevice->isActive = activateHoleshotOnRespawn;
}

void PlayerPhysics::SetupBike() {
    auto newBike = std::make_unique<Bike>(Vector2d::zero, *ground);
    // physicsSystem owns the bike from the next line on. This plain pointer is for access only and
    // must not be deleted.
    bike = newBike.get();
    physicsSystem = std::move(newBike);
    bike->frame->MultiplyConstraintStiffness(1.2);
    bike->frame->MultiplyConstraintDamping(2);
    bike->rider->MultiplyConstraintStiffness(2.1);
    bike->rider->MultiplyConstraintDamping(1.5);
    engine = std::make_unique<EngineTorqueFunction>(*bike->rearWheel);
    brakes = std::make_unique<Brakes>(*bike);
    // Comes last, since it is given the engine and the brakes as well as the bike.
    gyro = std::make_unique<Gyro>(*bike, *engine, *brakes);
}

// Turns the bike about its rear wheel until the front wheel stands on the ground below or above it.
void PlayerPhysics::SettleOnSlope() {
    const Vector2d rear = bike->rearWheel->position();
    const Vector2d front = bike->frontWheel->position();
    IntersectionResult hit;
    // Looks for ground up to 100 physics units below the front wheel's centre. Without a hit the
    // bike keeps its attitude.
    if (!ground->IntersectSegment(front, front - Vector2d(0, 100), hit)) return;
    // How far the wheel's centre has to go up to stand on the ground. With ground 3 below the
    // centre and a radius of 1, rise is -2; wheels 10 apart then give asin(-0.2), about -0.2
    // radians.
    const double rise = hit.intersectionPoint.y - front.y + bike->frontWheel->radius;
    // The clamp keeps Asin within its domain when the rise is larger than the distance between the
    // wheels; the bike then stands upright.
    bike->SetRotation(rear, Engine::Asin(std::clamp(rise / (front - rear).length(), -1.0, 1.0)));
}

void PlayerPhysics::BuildGround() {
    auto newGround = level->collisionStructure();
    // The bike gets the new lines before the old ones are released, as the assignment below may
    // free them. During Init there is no bike yet, and SetupBike passes the ground to its
    // constructor.
    if (bike) bike->SetCollisionStructure(*newGround);
    ground = std::move(newGround);
}

void PlayerPhysics::PlaceEndGate() {
    const auto gate = level->endGate();
    if (!gate) return;
    constexpr double scale = PhysicsScale::meters2Verlet;
    const Vector2d center(gate->center), half(gate->halfSize);
    // The top left and the bottom right corner. A centre of (100, 2) with a half size of (1, 3)
    // gives (99, 5) and (101, -1), before scaling to physics units.
    bike->SetEndgateCollision((center + Vector2d(-half.x, half.y)) * scale,
                              (center + Vector2d(half.x, -half.y)) * scale);
}

// Call it after Init, since placing an end gate needs the bike. The bike itself is not moved to
// the new heights.
void PlayerPhysics::UpdateLevel(const LevelGround& newLevel) {
    level = &newLevel;
    BuildGround();
    PlaceEndGate();
}

void PlayerPhysics::SetBikePartAttributes(const BikePartAttributes& attributes) {
    bikePartAttributes = attributes;
    SetSettings();
}

void PlayerPhysics::SetSettings() {
    settings = playerPhysicsSettings.ForAttributes(bikePartAttributes);
    // Parts may be set before the bike exists. The settings are then only worked out, and Init
    // calls this again once there is something to hand them to.
    if (!bike) return;
    engine->SetPhysicsSettings(settings);
    gyro->SetPhysicsSettings(settings);
    brakes->SetPhysicsSettings(settings);
    bike->frontWheel->radius = settings.frontWheelRadius;
    bike->frontWheel->reactiveTorqueFactor = settings.frontWheelReactiveTorque;
    bike->frontWheelCollision->friction = settings.frontWheelFriction;
    bike->frontWheelCollision->elasticity = settings.frontWheelStiffness;
    bike->rearWheelCollision->elasticity = settings.rearWheelStiffness;
    bike->frame->SetPhysicsSettings(settings);
    bike->rider->SetAssDamper(settings.assDamping);
    bike->rider->SetRelativeAssWeight(settings.assWeight);
    bike->airDragCoefficient = settings.airDragCoefficient;
}

void PlayerPhysics::HandleInput(const PhysicsInput& input) {
    if (bike->isCrashing) {
        // A crash also ends the automatic throttle, so it takes another go to start it again.
        engine->throttling = brakes->isBraking = brakes->isThrottling = autoThrottling = false;
        gyro->SetLeaning(Gyro::Leaning::None);
        return;
    }
    if (input.go) autoThrottling = true;
    // Under the automatic throttle the key works the other way round: the engine pulls while
    // neither throttle nor brake is held. Pressing one of them only interrupts it, because the
    // flag stays set.
    engine->throttling = autoThrottling ? !input.throttle && !input.brake : input.throttle;
    brakes->isThrottling = engine->throttling;
    brakes->isBraking = input.brake;
    brakes->brakeSoftly = true;
    // Both lean keys together cancel each other out, like none.
    if (input.leanLeft == input.leanRight) {
        gyro->SetLeaning(Gyro::Leaning::None);
    } else if (input.leanLeft) {
        gyro->SetLeaning(Gyro::Leaning::Left);
    } else {
        gyro->SetLeaning(Gyro::Leaning::Right);
        brakes->brakeSoftly = false;  // he wants to stand on the front wheel
    }
    UpdateStickToGround(input);
}

// Braking in a wheelie pulls the rear wheel to the ground, the more the steeper the bike stands.
void PlayerPhysics::UpdateStickToGround(const PhysicsInput& input) {
    constexpr float none = 2.14f;
    double force = 0;
    if (input.brake) {
        const Engine::Vector2 way(bike->rearWheel->position() - bike->frontWheel->position());
        // The angle runs from pi for a level bike to pi/2 for one that stands upright on its rear
        // wheel. Level gives a tilt of 2.14 and no force; upright gives 0.57 and a share of about
        // 0.73. A bike that has tipped further back reaches the full force at an angle of 1
        // radian. With the front wheel level with the rear one or lower there is no force.
        const float tilt = way.y >= 0 ? none : static_cast<float>(Engine::Atan2(-way.y, way.x)) - 1;
        force = settings.stickToGroundForce * static_cast<double>(std::clamp(1 - tilt / none, 0.f, 1.f));
    }
    // Written on each call, so releasing the brake sets the force back to 0.
    bike->rearWheelCollision->stickToGroundForce = force;
}

void PlayerPhysics::UpdatePhysics(double deltaTime) {
    if (!isInitialized || !isActive()) return;

    // Starts from 1 in each step, so that a lean factor does not outlast the lean. The factors
    // apply only while the wheel that is about to lift still touches the ground or has only just
    // left it.
    engine->torqueMultiplier = 1;
    if (gyro->angle < -0.1 && bike->frontWheelInAirForTime < 0.03)
        engine->torqueMultiplier = settings.leaningBackFactor;
    else if (gyro->angle > 0.1 && bike->rearWheelInAirForTime < 0.03)
        engine->torqueMultiplier = settings.leaningForwardFactor;
    bike->frontWheel->angDamp = bike->frontWheelInAirForTime > 0.1 ? 0.9998 : settings.frontWheelAngularDamp;
    // Depends on whether the engine is throttling, so the controls of a step must be handed over
    // before it runs.
    bike->rearWheelCollision->friction = RearWheelFriction();

    engine->Tick(deltaTime);
    brakes->Tick(deltaTime);
    gyro->Tick(deltaTime);
    // Kept apart because the step overwrites it, and TakeBackStep needs the value from before.
    const Vector2d oldCenterOfMass = bike->centerOfMass;
    StoreOldPositions();
    StoreOldAngles();
    VerletSceneObject::UpdatePhysics(deltaTime);
    if (!isSane()) TakeBackStep(oldCenterOfMass);
}

// No bike goes on with places that are no numbers. It stands still where it was and has crashed, so that the
// racer starts it anew.
void PlayerPhysics::TakeBackStep(const Vector2d& oldCenterOfMass) {
    Engine::Log::Error("A bike was torn apart by its own forces");
    for (const auto& body : bike->physicsObjects())
        for (const auto& particle : body->particles())
            particle->position = particle->oldPosition = particle->oldPositionLowFrequency;
    bike->frontWheel->Reset();
    for (const auto& body : bike->physicsObjects()) {
        for (int i = 0; i < 2; ++i) {  // velocities compare two steps
            body->UpdateTransform();
            body->AfterPhysicsStep(step);
        }
    }
    bike->centerOfMass = oldCenterOfMass;
    bike->Crash();
    // Names the base class on purpose of scope: the override here would also update the gyro's
    // bike angle, which this call leaves alone.
    VerletSceneObject::UpdateTransform();
}

// At high speed the driven wheel begins to slip.
double PlayerPhysics::RearWheelFriction() const {
    const double speed = bike->rearWheel->velocity.length();
    if (speed < settings.enginePeakVelocity || !engine->throttling) return settings.rearWheelFriction;
    const double share =
        (speed - settings.enginePeakVelocity) / (settings.engineMaxVelocity - settings.enginePeakVelocity);
    // Falls in a straight line. With a peak velocity of 20, a maximum of 40 and frictions of 1 and
    // 0.6, a speed of 30 gives 0.8. Above the maximum the line goes on down, so the result is held
    // at 0 or more. The maximum velocity has to lie above the peak velocity.
    return std::max(0.0, settings.rearWheelFriction +
                             share * (settings.rearWheelFrictionAtMaxVelocity - settings.rearWheelFriction));
}

void PlayerPhysics::UpdateTransform() {
    VerletSceneObject::UpdateTransform();
    // There is no gyro before Init has built the bike.
    if (gyro) gyro->UpdateBikeAngle();
}

void PlayerPhysics::UpdateMaterial() {
    TrackMaterialProportions surface{.dirt = 255};  // also for wheels in the air
    const float frontX = PhysicsScale::ToMetres(bike->frontWheel->position()).x;
    if (!bike->isFrontWheelInAir) surface = level->GetTrackMaterialProportions(frontX);
    // A reference, not a copy: the values used below are those that GetMaterialBlend fills in on
    // the next line.
    const TrackMaterialSettings& front = frontMaterialSettings;
    trackMaterials.GetMaterialBlend(surface, frontMaterialSettings);
    bike->frontWheelCollision->materialFrictionFactor = front.friction;
    // A slope of 0.5 is level and gives 0, 0.25 gives 1, and 0 gives 2; uphill stays at 0. At 1
    // the wheel has the full nose wheelie resistance, and steeper ground goes beyond it, as there
    // is no upper limit.
    const double downhill = std::max(0.0, 2 - 4 * static_cast<double>(level->GetSlope(frontX)));
    bike->frontWheelCollision->rollingResistance =
        front.frontWheelRollingResistance +
        downhill * (front.noseWheelieRollingResistance * settings.noseWheelieRollingResistanceFactor -
                    front.frontWheelRollingResistance);

    if (!bike->isRearWheelInAir)
        surface = level->GetTrackMaterialProportions(PhysicsScale::ToMetres(bike->rearWheel->position()).x);
    const TrackMaterialSettings& rear = rearMaterialSettings;
    trackMaterials.GetMaterialBlend(surface, rearMaterialSettings);
    bike->rearWheelCollision->materialFrictionFactor = rear.friction;
    // Blends in the wheelie resistance over time: after 0.4 with the front wheel in the air half
    // of the difference counts, from 0.8 on all of it.
    const double wheelie = std::min(bike->frontWheelInAirForTime / 0.8, 1.0);
    bike->rearWheel->rollingResistance =
        rear.rearWheelRollingResistance +
        wheelie * (rear.wheelieRollingResistance - rear.rearWheelRollingResistance);
}

// Take one snapshot per step. Each call also stores the frame's and rider's angles for the next,
// so a second call within the same step would show no turning.
void PlayerPhysics::MakeSnapshot(float startLineX, PlayerSnapshot& snapshot) {
    const auto place = [&](const Vector2d& position) {
        return PhysicsScale::ToMetres(position) - Engine::Vector2(startLineX, 0);
    };
    const auto velocity = [](const Particle& particle) {
        // The way since the start of the step, over the step's length: 0.1 metres in a 60th of a
        // second is 6 metres per second.
        return PhysicsScale::ToMetres(particle.position - particle.oldPositionLowFrequency) /
               Engine::Clock::fixedStepFloat;
    };
    const auto showWheel = [&](PlayerSnapshot::Bike::Wheel& shown, const auto& wheel, const auto& collision) {
        shown.position = place(wheel.position());
        shown.velocity = velocity(*wheel.center);
        shown.angularVelocity = static_cast<float>(wheel.angularVelocity);
        shown.contactAngle = collision.contactAngle();
        return collision.HasContact(0.05f);
    };
    // A body's angular velocity counts clockwise.
    const auto showBody = [&](PlayerSnapshot::Body& shown, const Vector2d& position, const Particle& moving,
                              float angle, float& previousAngle) {
        shown.position = place(position);
        shown.velocity = velocity(moving);
        shown.angle = angle;
        // Degrees since the last snapshot, not per second: turning from 30 to 33 gives -3.
        shown.angularVelocity = Engine::DeltaAngle(angle, previousAngle);
        previousAngle = angle;
    };

    // Reading the flag does not clear it; it holds for later snapshots until something sets it to
    // false.
    snapshot.dontInterpolate = dontInterpolateThisFrame;
    // Shows what the engine and brakes are doing rather than the keys, so the automatic throttle
    // appears as a pressed throttle.
    snapshot.input = {engine->throttling, brakes->isBraking, gyro->leaning == Gyro::Leaning::Left,
                      gyro->leaning == Gyro::Leaning::Right};
    snapshot.centerOfMass = place(bike->centerOfMass);
    snapshot.hasFrontWheelContact =
        showWheel(snapshot.bike.frontWheel, *bike->frontWheel, *bike->frontWheelCollision);
    snapshot.hasRearWheelContact =
        showWheel(snapshot.bike.rearWheel, *bike->rearWheel, *bike->rearWheelCollision);
    showBody(snapshot.bike.frame, bike->frame->translation(), *bike->frame->footrest, frameAngle(),
             prevFrameAngle);
    showBody(snapshot.rider, bike->rider->ass->position, *bike->rider->shoulder, riderAngle(),
             prevRiderAngle);
    snapshot.bike.airborneForTime = static_cast<float>(bike->airborneForTime);
}

void PlayerPhysics::Respawn(const Vector2d& position, double angle) {
    bike->forcesEnabled = false;
    brakes->Reset();
    engine->Reset();
    bike->Reset(position, angle);
    gyro->Reset();
    autoThrottling = false;
    bike->frame->holeshotDevice->isActive = activateHoleshotOnRespawn;
    // These are whole physics steps, so the controllers are reset first; otherwise old throttle or
    // lean would act on the bike while it settles.
    for (int i = 0; i < settlingSteps; ++i) UpdatePhysics(step);
    SetEnabled(true);
    bike->forcesEnabled = true;
    // The jump from the old place must not be drawn as a movement.
    dontInterpolateThisFrame = true;
}

void PlayerPhysics::Restart(const Vector2d& position) {
    // Changes made to playerPhysicsSettings since the last time take effect here; a plain Respawn
    // keeps the settings as they are.
    SetSettings();
    Respawn(position);
}

// Only moves the bike: unlike Respawn it neither resets the controls nor runs settling steps.
void PlayerPhysics::SetPositionFromRearWheel(const Vector2d& position, bool dontInterpolate) {
    bike->SetPositionFromRearWheel(position);
    dontInterpolateThisFrame = dontInterpolate;
}

float PlayerPhysics::frameAngle() const {
    // The frame counts as level when this line stands at 11.23 degrees, so a line at 30 gives
    // 18.77. The result can go below -180.
    return AngleOf(bike->frame->rearDamperAnchor->position, bike->frame->handlebar->position) - 11.23f;
}

float PlayerPhysics::riderAngle() const {
    return AngleOf(bike->rider->ass->position, bike->rider->shoulder->position);
}

void PlayerPhysics::DebugDraw() const {
    const auto draw = [](const Vector2d& from, const Vector2d& to, const Engine::Colour& colour) {
        Engine::DebugLines::Add({PhysicsScale::ToMetres(from), 0}, {PhysicsScale::ToMetres(to), 0}, colour,
                                Engine::DebugLines::Lasting::FixedStep);
    };
    for (const auto& body : bike->physicsObjects()) {
        for (const auto& each : body->forces()) {
            const auto* force = dynamic_cast<const Force*>(each.get());
            // Other kinds of force have no single target and direction to draw here, and a
            // direction of length zero cannot be stretched to a length.
            if (!force || force->direction().lengthSquared() == 0) continue;
            const Vector2d start = force->target->position;
            // A tenth of the magnitude, in physics units, keeps the lines short.
            draw(start, start + force->direction().WithLength(force->magnitude() * 0.1), {1, 0, 0});
        }
    }
    const BikeRider& rider = *bike->rider;
    const Particle* const rightSide[] = {rider.rightHand, rider.rightElbow, rider.shoulder,
                                         rider.ass,       rider.rightKnee,  rider.rightFoot};
    for (size_t i = 1; i < std::size(rightSide); ++i)
        draw(rightSide[i - 1]->position, rightSide[i]->position, {0, 0, 1});
    const auto drawPitch = [&](double pitch, const Engine::Colour& colour) {
        // Pitch counts clockwise while y points up, hence the minus: a positive pitch points below
        // the horizon.
        draw(bike->centerOfMass, bike->centerOfMass + 4 * Vector2d(Engine::Cos(pitch), -Engine::Sin(pitch)),
             colour);
    };
    drawPitch(gyro->bikeAngle, Engine::Colour::white);
    drawPitch(gyro->angle, {1, 1, 0});
}
