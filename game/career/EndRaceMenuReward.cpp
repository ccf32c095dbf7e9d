/*
 * Shows a won amount and lets particles fly for it. The promise from PlayParticles stays open
 * until StopParticles hides and clears them.
 */
#include "game/career/EndRaceMenuReward.h"

#include "engine/data/Type.h"

#include <algorithm>
#include <utility>

using namespace Engine;

ENGINE_TYPE(EndRaceMenuReward)

void EndRaceMenuReward::Init(int newAmount) {
    shownAmount = newAmount;
    amountLabel->text = std::to_string(newAmount);
    object().SetActive(newAmount > 0);
}

Promise<> EndRaceMenuReward::PlayParticles(int particleAmount) {
    particleSystem->bursts = {{.count = std::min(particleAmount, particleSystem->mostParticles)}};
    particleSystem->time = 0;
    particleRoot->SetActive(true);
    particleSystem->Play();
    return whenArrived.emplace().promise();
}

void EndRaceMenuReward::StopParticles() {
    particleRoot->SetActive(false);
    particleSystem->Clear();
    particleSystem->time = 0;
    // Emptied before resolving, so a second call finds nothing to resolve, and neither does the
    // one from OnCreate.
    if (const auto arrived = std::exchange(whenArrived, std::nullopt)) arrived->Resolve();
}
