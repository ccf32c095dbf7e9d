/*
 * Hands Analytics a function that gathers the player's level, money, career and bike figures from
 * the saved data and the wallet. The function itself is passed, not its result, so the figures are
 * those of the moment of the call.
 */
#include "engine/data/Service.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/services/Analytics.h"

using namespace ZarvoNet::Qrux::UserData;

namespace {

Analytics::Player DescribePlayer() {
    const Equipment::Bike::Stats bike = UserDataManager::Get<Equipment>().data.bike.stats();
    return {.level = UserDataManager::Get<PlayerProgression>().data.level,
            .softCurrency = Engine::Service<ZarvoNet::Qrux::Wallet>().softAmount(),
            .completedCareerTracks = UserDataManager::Get<Career>().data.numCompletedTracks(),
            .speed = bike.speed,
            .acceleration = bike.acceleration,
            .traction = bike.traction,
            .weight = bike.weight,
            .handling = bike.handling};
}

// The constant exists for its initialiser, which registers the function.
[[maybe_unused]] const bool isDescribed = Analytics::DescribePlayerBy(DescribePlayer);

}  // namespace
