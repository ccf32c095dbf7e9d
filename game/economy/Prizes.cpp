/*
 * Rebuilds a reward, trading items the wallet already holds for soft currency.
 */
#include "game/economy/Prizes.h"

#include "engine/data/Service.h"
#include "game/economy/Wallet.h"

Reward Prizes::WithoutDuplicates(const Reward& reward) {
    // Items are left out here and decided on one by one.
    Reward rest(reward.soft, reward.hard, reward.xp);
    for (const auto& [id, count] : reward.itemRewards)
        if (Engine::Service<ZarvoNet::Qrux::Wallet>().OwnsItem(id))
            rest.soft += Reward::GetSoftCurrencyForDuplicate(id);
        else
            rest.AddItem(id, count);
    return rest;
}
