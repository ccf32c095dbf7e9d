#pragma once

#include "game/economy/Reward.h"

/// What a player wins.
namespace Prizes {

/// What one owns is no prize: the reward with money in place of what the player has already.
Reward WithoutDuplicates(const Reward& reward);

}  // namespace Prizes
