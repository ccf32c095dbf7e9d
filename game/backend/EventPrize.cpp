/*
 * Turns the two texts of a prize into a Reward; a type other than the four known ones adds nothing
 * to it.
 */
#include "game/backend/EventPrize.h"

#include <charconv>

Reward ZarvoNet::API::Qrux::EventPrize::CreateReward() const {
    Reward reward;
    int amount = 0;
    // "250" gives 250; text that does not start with a number, or one too large for an int, leaves
    // 0.
    std::from_chars(rewardValue.data(), rewardValue.data() + rewardValue.size(), amount);
    if (rewardType == "item") reward.AddItem(rewardValue, 1);
    if (rewardType == "softCurrency") reward.soft = amount;
    if (rewardType == "hardCurrency") reward.hard = amount;
    if (rewardType == "xp") reward.xp = amount;
    return reward;
}
