/*
 * Runs a bike and two loose wheels over one computed course and draws them as lines. HeightAt
 * gives the shape, Course samples it for the ground, and the same height data feeds the collision
 * map of the loose wheels. OnFirstFrame sets up what lasts, StartAnew what a restart replaces.
 * Fixed steps read the held keys and move the physics; frames handle single key presses, fit the
 * camera and draw. Physics positions pass through PhysicsScale on their way to and from metres.
 */
#include "game/developer/scenes/PhysicsSandbox.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DebugLines.h"
#include "engine/input/Keys.h"
#include "game/physics/CollisionHeightMap.h"
#include "game/physics/ConstraintCollisionParticleWheel.h"
#include "game/physics/ConstraintCollisionWheel.h"
#include "game/physics/ConstraintStick.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/BikeRider.h"
#include "game/simulation/PhysicsInput.h"
#include "game/simulation/PlayerPhysics.h"

#include <numbers>

using namespace VerletPhysics;
using Engine::Colour;
using Engine::DebugLines::Add;

ENGINE_TYPE(PhysicsSandbox)

namespace {

constexpr float bikeStart = 18;  // all places in metres
constexpr float wheelStart = 33;
constexpr float wheelDistance = 4;  // between the two wheels
constexpr float courseLength = 400;

constexpr Colour earth{0.66f, 0.38f, 0.25f, 1};
constexpr Colour lagoon{0.055f, 0.624f, 0.651f, 1};
constexpr Colour flame{1, 0.31f, 0.122f, 1};
constexpr Colour ink{0.169f, 0.09f, 0.188f, 1};

// Level, down a slope, through a valley, over a step, then a jump and gentle hills for the bike. It begins at
// height 0, where bikes are built.
float HeightAt(float x) {
    // The pieces have to meet in height, or an unwanted step appears. The slope ends at -0.3 * 20
    // = -6, which is low, and the ramp of the jump reaches 0.13 + 64 / 32 = 2.13 above low at x =
    // 98, where the landing takes over with the same 2.13 and is down to 0.13 again at x = 106.
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    constexpr float low = -6;
    if (x < 30) return 0;
    if (x < 50) return -0.3f * (x - 30);
    if (x < 54) return low;
    // One full cosine wave, so the valley begins and ends level; its bottom at x = 58 lies 0.9
    // below low.
    if (x < 62) return low - 0.45f * (1 - std::cos((x - 54) / 8 * turn));
    if (x < 70) return low;
    if (x < 90) return low + 0.13f;
    if (x < 98) return low + 0.13f + (x - 90) * (x - 90) / 32;
    if (x < 120) return low + std::max(0.13f, 2.13f - (x - 98) * 0.25f);
    return low + 0.13f + 0.8f * (1 - std::cos((x - 120) / 20 * turn));
}

std::vector<float> Course() {
    std::vector<float> heights;
    // The spacing must be that of PlainGround, which gets the bare heights without their places.
    for (float x = 0; x < courseLength; x += PlainGround::sampleDistance) heights.push_back(HeightAt(x));
    return heights;
}

Engine::Vector3 InWorld(const Vector2d& place) {
    return {PhysicsScale::ToMetres(place), 0};
}

void DrawCircle(const Vector2d& center, double radius, double angle, const Colour& colour) {
    constexpr int sides = 24;
    const auto at = [&](int side) {
        const double turn = angle + 2 * std::numbers::pi * side / sides;
        return InWorld(center + radius * Vector2d(std::cos(turn), std::sin(turn)));
    };
    // The last side ends at a full turn from at(0), which closes the circle.
    for (int i = 0; i < sides; ++i) Add(at(i), at(i + 1), colour);
    Add(at(0), at(sides / 2), colour);  // shows how it turns
}

void DrawSoftWheel(const ParticleWheel& wheel, const Colour& colour) {
    for (size_t i = 0; i < wheel.rim.size(); ++i) {
        // The remainder leads from the last particle of the rim back to the first.
        const Particle& next = *wheel.rim[(i + 1) % wheel.rim.size()];
        Add(InWorld(wheel.rim[i]->position), InWorld(next.position), colour);
        if (i % 2 == 0) Add(InWorld(wheel.position()), InWorld(wheel.rim[i]->position), colour, {}, 1);
    }
}

// The bones of a body: its sticks, without ropes and springs.
void DrawSticks(const PhysicsObject& body, const Colour& colour) {
    for (const auto& constraint : body.constraints()) {
        const IConstraint& each = *constraint;
        // An exact comparison of types: classes derived from ConstraintStick are skipped as well,
        // and the cast below is valid for what remains.
        if (typeid(each) != typeid(ConstraintStick)) continue;
        const auto& stick = static_cast<const ConstraintStick&>(each);
        if (stick.acts != Acts::Always) continue;
        Add(InWorld(stick.particle0->position), InWorld(stick.particle1->position), colour, {}, 3);
    }
}

}  // namespace

PhysicsSandbox::PhysicsSandbox() : ground(Course()) {}
// Defined here because the header only declares CollisionHeightMap, and the unique_ptr needs the
// whole class to delete it.
PhysicsSandbox::~PhysicsSandbox() = default;

void PhysicsSandbox::OnFirstFrame() {
    // Must exist before StartAnew, which hands it to the collision constraints of both wheels. It
    // outlasts restarts.
    wheelGround = std::make_unique<CollisionHeightMap>(ground.heightData(), Vector2d(ground.heightScale()));
    bike->SetBikePartAttributes({0.5, 0.5, 0.5, 0.5, 0.5});
    bike->Init(ground, false);
    StartAnew();
}

void PhysicsSandbox::StartAnew() {
    // The bike is kept and only put back, while the loose wheels are built from nothing.
    bike->Respawn(PhysicsScale::ToPhysics({bikeStart, ground.GetHeight(bikeStart)}));

    const auto above = [&](float x) { return PhysicsScale::ToPhysics({x, ground.GetHeight(x) + 1}); };
    // The old system takes its wheels with it, so softWheel and rigidWheel point to nothing valid
    // until they are set again below.
    wheels = std::make_unique<PhysicsSystem>();
    softWheel = &wheels->AddPhysicsObject(std::make_unique<ParticleWheel>("soft"));
    softWheel->Init(above(wheelStart), 1.5, 0.8);
    softWheel->Add<ConstraintCollisionParticleWheel>(*softWheel, *wheelGround, 0.8, 86);
    softWheel->rollingResistance = 0.001;
    rigidWheel = &wheels->AddPhysicsObject(std::make_unique<Wheel>("rigid"));
    // Starts 4 m ahead of the soft wheel, at x = 37, and like it 1 m above the ground.
    rigidWheel->Init(above(wheelStart + wheelDistance), 1.5, 0.8, 0.1);
    rigidWheel->Add<ConstraintCollisionWheel>(*rigidWheel, *wheelGround, 0.8, 0.5, 0.02);
}

void PhysicsSandbox::OnFixedStep() {
    using Engine::Key;
    using Engine::Keys::isHeld;
    // The input goes in before the step, so that this step already acts on it.
    bike->HandleInput({.throttle = isHeld(Key::Up),
                       .brake = isHeld(Key::Down),
                       .leanLeft = isHeld(Key::Left),
                       .leanRight = isHeld(Key::Right)});
    bike->UpdatePhysics(Engine::Clock::fixedStep);
    bike->UpdateMaterial();
    wheels->UpdatePhysics(Engine::Clock::fixedStep);
}

void PhysicsSandbox::OnFrame() {
    // Asked once a frame and not in OnFixedStep, which need not run exactly once for each frame.
    if (Engine::Keys::wentDown(Engine::Key::R)) StartAnew();
    if (Engine::Keys::wentDown(Engine::Key::Escape)) Engine::Application::Current().Quit();

    // Keeps the wheels in the picture as long as the bike stays readable.
    const Engine::Vector3 rider = InWorld(bike->bike->centerOfMass);
    const float farthest = std::max(rider.x, InWorld(rigidWheel->position()).x);
    // With the bike at 18 and the wheel at 37 this is 19 / 2 + 3 = 12.5. Once the wheel is more
    // than 66 m ahead, the limit of 36 lets it leave the picture.
    const float halfWidth = std::clamp((farthest - rider.x) / 2 + 3, 8.f, 36.f);
    auto& view = *camera->Find<Engine::Camera>();
    // The size is half the height of the picture, hence the division of half the width by the
    // aspect.
    view.orthographicSize = halfWidth / view.aspect();
    // Puts the bike 5 m from the left edge. Between the limits of halfWidth, the rigid wheel is
    // then 1 m from the right edge: 18 + 2 * 12.5 - 5 = 38 for a wheel at 37.
    const float middle = rider.x + halfWidth - 5;
    camera->transform.SetPosition({middle, rider.y - 0.2f * view.orthographicSize, -50});

    DrawGround(middle - halfWidth, middle + halfWidth);
    DrawWheels();
    DrawBike();
}

void PhysicsSandbox::DrawGround(float left, float right) const {
    // Kept between the start of the course and a metre before its end, since each piece also asks
    // for the height one sample further on.
    for (float x = std::max(0.f, std::floor(left)); x < std::min(right, courseLength - 1);
         x += ground.sampleDistance)
        Add({x, ground.GetHeight(x), 0},
            {x + ground.sampleDistance, ground.GetHeight(x + ground.sampleDistance), 0}, earth, {}, 4);
}

void PhysicsSandbox::DrawWheels() const {
    DrawSoftWheel(*softWheel, lagoon);
    DrawCircle(rigidWheel->position(), rigidWheel->radius, rigidWheel->angle, flame);
}

void PhysicsSandbox::DrawBike() const {
    const Bike& machine = *bike->bike;
    // The bike has one wheel of each kind: a soft one of particles at the rear, a rigid one in
    // front.
    DrawSoftWheel(*machine.rearWheel, ink);
    DrawCircle(machine.frontWheel->position(), machine.frontWheel->radius, machine.frontWheel->angle, ink);
    DrawSticks(*machine.frame, lagoon);
    DrawSticks(*machine.rider, machine.isCrashing ? ink : flame);
}
