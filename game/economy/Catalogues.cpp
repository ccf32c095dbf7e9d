/*
 * Gathers the loads of the design tables into one promise, which is kept for the run and handed to
 * whoever asks again.
 */
#include "game/economy/Catalogues.h"

#include "engine/core/PerRun.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/CareerManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/records/PlayerProgression.h"

Engine::Promise<> Catalogues::Load(Engine::Component& listener) {
    using ZarvoNet::Qrux::UserData::PlayerProgression;
    static Engine::PerRun<std::optional<Engine::Promise<>>> loading;
    // A pending or fulfilled promise is handed out again, so the tables are not read twice; only a
    // rejected one lets the code go on, and then every table is loaded afresh, not just the one
    // that failed.
    if (*loading && !(*loading)->isRejected()) return **loading;
    *loading = Engine::All(std::vector{
        BikePartManager::Load(listener),
        ItemColorManager::Load(listener),
        RiderGearManager::Load(listener),
        PlayerProgression::LoadPlayerExperienceProgression(listener),
        CareerManager::Load(listener),
        CSVRewardManager::Load(listener),
        StoreManager::LoadStoreOffers(listener),
        LootBoxManager::Load(listener),
        VersusRanking::LoadRankings(listener),
        OpponentEquipmentManager::Load(listener),
    });
    return **loading;
}
