#pragma once

#include "game/economy/BoxRarity.h"
#include "game/showroom/StagePicture.h"

/// A gear bag in the round, which opens.
class LootBoxRewardPopupGearBag : public StagePicture {
public:
    /// Shows one, closed.
    void SetBoxRarity(LootBoxManager::BoxRarity rarity);
    /// Its lid flies up after so many seconds, in which something in it wants to get out.
    void PlayAnimation(double closedTime);

    ENGINE_DESCRIBE(LootBoxRewardPopupGearBag, (StagePicture))
};
