/*
 * Decides the input afresh at each call from the state of the bike. The throttle stays open below
 * a pitch of 70 degrees; the lean depends on pitch, speed, the ground ahead and the slip of the
 * rear wheel. A crash or the finish gives empty input, and a closed gate only a lean to the right.
 */
#include "game/race/PedalToTheMetalAI.h"

#include "engine/math/Portable.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"
#include "game/physics/ParticleWheel.h"
#include "game/physics/Wheel.h"
#include "game/race/Player.h"
#include "game/simulation/Bike.h"
#include "game/simulation/BikeFrame.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <cmath>

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

using Engine::Vector2;

PhysicsInput PedalToTheMetalAI::HandleInput() {
    const Bike& bike = *player->physics->bike;
    if (player->hasCrossedFinishLine || bike.isCrashing) return {};
    if (!player->isStartGateOpen()) return {.leanRight = true};

    const Vector2 rear(bike.rearWheel->position()), front(bike.frontWheel->position());
    const auto angleOf = [](const Vector2& way) {
        return glm::degrees(static_cast<float>(Engine::Atan2(way.y, way.x)));
    };
    const float pitch = angleOf(front - rear);
    PhysicsInput input{.throttle = pitch < 70};
    // At a pitch of -5 and a speed of 20 this leans right without looking at the ground.
    if (pitch > -15 && bike.rearWheel->velocity.x < 28) {
        input.leanRight = true;
        return input;
    }

    // The ground a bike's length ahead.
    const float wheelbase = glm::distance(rear, front);
    const auto groundAt = [&](float x) {
        // Wheel positions are converted first, because the level is asked for its elevation in
        // metres.
        x = (x + wheelbase) * PhysicsScale::verlet2Meters;
        return Vector2(x, player->level->GetCachedElevation(x));
    };
    // A pitch of 20 over ground that rises by 8 degrees gives 12: the nose points above the ground
    // to come.
    const float angle = pitch - angleOf(groundAt(front.x) - groundAt(rear.x));
    const double slip = Engine::Round((bike.frame->velocity.x - bike.rearWheel->velocity.x) * 1000) / 1000;
    const bool isSteady = pitch < 10 && std::abs(slip) < 1;
    // The two leans exclude each other. At an angle of 12, a steady bike with its rear wheel on
    // the ground leans left, otherwise right.
    input.leanRight = angle >= 5 && (!isSteady || bike.isRearWheelInAir);
    input.leanLeft = angle < -5 || (isSteady && !bike.isRearWheelInAir);
    return input;
}
