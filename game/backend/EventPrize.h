#pragma once

#include "engine/data/Describe.h"

#include <cstdint>
#include <string>

namespace ZarvoNet::API::Qrux {

/// A prize of a race event. Prizes add up: whoever ends at positionMax or better gets it.
struct EventPrize {
    std::string rewardType;   ///< "item", "softCurrency", "hardCurrency" or "xp"
    std::string rewardValue;  ///< the id of the item, or an amount
    int64_t positionMin = 0;  ///< the first position that it is shown for; 1 is the winner
    int64_t positionMax = 0;  ///< and the last one

    ENGINE_DESCRIBE(EventPrize, (), rewardType, rewardValue, positionMin, positionMax)
};

}  // namespace ZarvoNet::API::Qrux
