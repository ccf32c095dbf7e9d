/*
 * Builds, combines and describes rewards. Parse and CreateReward make them from text and from
 * event prizes, and AddReward decides whether a name means a currency or an item, with CurrencyOf
 * as the one place that knows the currency names. The operators work on copies and leave their
 * operands alone. The texts for players look items up in the reward tables and the store, while
 * ToString uses nothing but the reward itself.
 */
#include "game/economy/Reward.h"

#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "game/backend/EventPrize.h"
#include "game/economy/CSVRewardManager.h"
#include "game/economy/Item.h"
#include "game/economy/StoreManager.h"
#include "game/foundation/ColorScheme.h"
#include "game/foundation/NumberUtil.h"
#include "game/foundation/StringExt.h"

#include <algorithm>
#include <charconv>
#include <cmath>

using Engine::Localisation::Text;
using Utils::NumberUtil::FormatNumber;

namespace {

// Gives a pointer into the reward, so callers can change the amount in place, or null for any
// other name. It compares exactly; ignoring case is up to the caller.
int* CurrencyOf(Reward& reward, std::string_view name) {
    if (name == "soft") return &reward.soft;
    if (name == "hard") return &reward.hard;
    return name == "xp" ? &reward.xp : nullptr;
}

// Puts a space only between two texts that both have something in them, so absent amounts leave no
// gaps.
void Join(std::string& text, const std::string& next) {
    if (!text.empty() && !next.empty()) text += ' ';
    text += next;
}

}  // namespace

Reward Reward::Parse(std::string_view rewardString) {
    Reward reward;
    for (std::string_view rest = rewardString; !rest.empty();) {
        const std::string_view piece = rest.substr(0, rest.find('&'));
        // Takes the '&' along with the piece. The last piece has none, and removing more than is
        // left is undefined, hence the limit.
        rest.remove_prefix(std::min(piece.size() + 1, rest.size()));
        if (piece.empty()) continue;

        // Without a '=' the position becomes the length of the piece, so the whole piece is the
        // key.
        const size_t sign = std::min(piece.find('='), piece.size());
        const std::string key(StringExt::Trim(piece.substr(0, sign)));
        const bool hasAmount = sign < piece.size();
        // An item without an amount counts once; a currency without one only brings a warning
        // below.
        const int amount = hasAmount ? StringExt::ToInt(piece.substr(sign + 1)) : 1;
        int* const currency = CurrencyOf(reward, key);
        const auto warn = [&](const char* problem) {
            Engine::Log::Warning(std::string("Reward string is ") + problem + " for " + key +
                                 ", rewardString: " + std::string(rewardString));
        };
        if (currency && *currency > 0) warn("has duplicate entries");
        // Currencies are set, while everything else is added up: "soft=5&soft=7" ends at 7 after a
        // warning, but "engine_a&engine_a=2" gives 3.
        if (!currency)
            reward.AddReward(key, amount);
        else if (hasAmount)
            *currency = amount;
        else
            warn("missing amount");
    }
    return reward;
}

void Reward::AddItem(std::string_view id, int amount) {
    itemRewards[id] += amount;
}

void Reward::SubtractItem(std::string_view id, int amount) {
    const auto item = itemRewards.find(id);
    // An item that falls below 1 is removed altogether, because isEmpty would still count an entry
    // of 0. Ids that are not there are ignored.
    if (item != itemRewards.end() && (item->second -= amount) < 1) itemRewards.erase(item);
}

void Reward::AddReward(std::string_view id, int amount) {
    // Lower case serves the comparison only; an item keeps its id as written.
    if (int* const currency = CurrencyOf(*this, StringExt::ToLower(id)))
        *currency += amount;
    else
        AddItem(id, amount);
}

Reward Reward::operator+(const Reward& other) const {
    Reward sum = *this;
    sum.soft += other.soft;
    sum.hard += other.hard;
    sum.xp += other.xp;
    for (const auto& [id, amount] : other.itemRewards) sum.AddItem(id, amount);
    return sum;
}

Reward Reward::operator-(const Reward& other) const {
    Reward rest = *this;
    rest.soft -= other.soft;
    rest.hard -= other.hard;
    rest.xp -= other.xp;
    // 2 of an item less 5 leaves no entry, where 2 soft less 5 leaves -3.
    for (const auto& [id, amount] : other.itemRewards) rest.SubtractItem(id, amount);
    return rest;
}

// 5 times 0.5 is 2.5 and becomes 2; 7 times 0.5 is 3.5 and becomes 4.
Reward Reward::operator*(float factor) const {
    Reward scaled = *this;
    // Halves go to the even number.
    for (int* amount : {&scaled.soft, &scaled.hard, &scaled.xp})
        *amount = static_cast<int>(std::nearbyint(static_cast<float>(*amount) * factor));
    return scaled;
}

int Reward::GetSoftCurrencyForDuplicate(std::string_view itemId) {
    const Item item = Item::Find(itemId);
    // An id that the store puts under another type than the item found for it brings no money.
    const bool isWrittenOtherwise = item.type != StoreManager::GetItemType(itemId);
    return isWrittenOtherwise ? 0 : item.worth;
}

std::string Reward::ToStringWithSpritesSoft() const {
    return "<sprite name=currency soft>" + FormatNumber(soft);
}

std::string Reward::ToStringWithSpritesHard() const {
    return "<sprite name=currency hard>" + FormatNumber(hard);
}

std::string Reward::ToStringWithSpritesXp() const {
    return "<sprite name=xp>" + FormatNumber(xp);
}

std::string Reward::ToStringWithSprites() const {
    std::string text, items;
    if (soft != 0) Join(text, ToStringWithSpritesSoft());
    if (hard != 0) Join(text, ToStringWithSpritesHard());
    if (xp != 0) Join(text, ToStringWithSpritesXp());
    for (const auto& [id, count] : itemRewards) {
        const auto* reward = CSVRewardManager::GetCsvReward(id);
        // Only ids that are keys in the reward table are spelled out, each by the items listed
        // there; others add nothing to the line.
        if (!reward) continue;
        for (const auto& [item, amount] : reward->AllItems())
            items += (items.empty() ? "" : ", ") + std::to_string(amount) + "x " +
                     StoreManager::GetItemNameLocalized(item);
    }
    Join(text, items);
    return text;
}

std::string Reward::GetStoreTitle(std::string_view rewardKey, std::string_view nameLocKey) const {
    const std::string ownTitle = Text(nameLocKey);
    if (rewardKey.ends_with("bikepart_gacha")) return ownTitle;
    // The first bike part or decal decides the title: its kind in colour, then a second line. That
    // line is the item's name if the reward holds a single id, and the offer's own title if there
    // are more or the name is empty.
    for (const auto& [key, count] : itemRewards) {
        const Item item = Item::Find(StringExt::Trim(key));
        if (!item.part && !item.decal) continue;
        const std::string name = item.name();
        return "<color=" + ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::StoreTitlePrefix) + '>' +
               item.kind() + "</color>\n" + (itemRewards.size() > 1 || name.empty() ? ownTitle : name);
    }
    return ownTitle;
}

std::string Reward::ToString() const {
    std::string text;
    // Amounts of 0 or less are left out, and items appear without their counts.
    if (soft > 0) text += "soft: " + std::to_string(soft) + ' ';
    if (hard > 0) text += "hard: " + std::to_string(hard) + ' ';
    if (xp > 0) text += "xp: " + std::to_string(xp) + ' ';
    for (const auto& [id, count] : itemRewards) text += ' ' + id;
    return text;
}

Reward CreateReward(const ZarvoNet::API::Qrux::EventPrize& prize) {
    Reward reward;
    int amount = 0;
    const std::string& value = prize.rewardValue;
    // The amount stays 0 if the text does not begin with a number or the number does not fit an
    // int. For an item the text is the id, and the amount goes unused.
    std::from_chars(value.data(), value.data() + value.size(), amount);
    if (prize.rewardType == "item") reward.AddItem(value, 1);
    if (prize.rewardType == "softCurrency") reward.soft = amount;
    if (prize.rewardType == "hardCurrency") reward.hard = amount;
    if (prize.rewardType == "xp") reward.xp = amount;
    return reward;
}
