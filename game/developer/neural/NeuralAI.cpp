/*
 * Turns the state of the bike into nine numbers, sends them through the network and reads its five
 * outputs as switches. The genes only fit while the shape of the network and the order of inputs
 * and outputs stay as they are, so saved drivers depend on both.
 */
#include "game/developer/neural/NeuralAI.h"

#include "engine/core/Log.h"
#include "game/levels/Level.h"
#include "game/race/GameCore.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/Player.h"
#include "game/simulation/Gyro.h"
#include "game/simulation/PhysicsScale.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <numbers>

void NeuralAI::SetGenome(std::shared_ptr<Population::Genome> newGenome) {
    driver = std::move(newGenome);
    // The network takes (9 + 1) * 8 + (8 + 1) * 7 + (7 + 1) * 5 = 183 values, which geneCount must
    // match.
    neural.SetWeights(driver->genes);
}

PhysicsInput NeuralAI::HandleInput() {
    const GameCore& race = *player->gameCore;
    if (!driver || !race.isLoaded || !race.hasRaceStarted || player->hasCrossedFinishLine ||
        player->isRagdolling)
        return {};
    Look();
    neural.Evaluate();
    if (*HUDDebugInfo::shouldShow) Engine::Log::Info(std::to_string(neural.inputs[1]));
    // Opposite wishes, such as throttle and brake, can both be true.
    const auto wants = [&](size_t output) { return neural.outputs[output] > 0.5f; };
    return {.throttle = wants(0),
            .brake = wants(1),
            .leanLeft = wants(2),
            .leanRight = wants(3),
            .scrub = wants(4)};
}

void NeuralAI::Look() {
    constexpr float highest = 10;   // metres above or below the ground that count
    constexpr float topSpeed = 20;  // physics units a second
    const Level& level = *player->level;
    const PlayerSnapshot::Bike& bike = player->snapshot.bike;
    const float startLine = level.levelData().startLinePosition();
    // 3 metres above the ground gives 0.3, and 10 or more gives 1.
    const auto heightAbove = [&](float height, float x) {
        return std::clamp((height - level.GetCachedElevation(startLine + x)) / highest, -1.0f, 1.0f);
    };
    const Engine::Vector2 rear = bike.rearWheel.position, front = bike.frontWheel.position;
    // The 0 adds nothing to a sum but keeps the count at nine. The last four heights compare the
    // rear wheel with the ground 3 to 6 ahead of it.
    neural.inputs = {0,
                     static_cast<float>(player->physics->gyro->bikeAngle / (2 * std::numbers::pi)),
                     heightAbove(rear.y, rear.x),
                     heightAbove(front.y, front.x),
                     heightAbove(rear.y, rear.x + 3),
                     heightAbove(rear.y, rear.x + 4),
                     heightAbove(rear.y, rear.x + 5),
                     heightAbove(rear.y, rear.x + 6),
                     bike.frame.velocity.x * PhysicsScale::meters2Verlet / topSpeed};
}
