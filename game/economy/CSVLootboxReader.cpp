/*
 * Reads the gear bag tables into memory and draws from them. Load collects everything in a local
 * Tables through line callbacks and hands it to the shared `loaded` at its end, so the lookups and
 * draws have nothing to work on before that. Each channel of a bag is tossed for on its own, and
 * one label of a channel that comes up adds to the Reward. The rates of the free bags are a
 * separate list, from which one row is drawn by weight.
 */
#include "game/economy/CSVLootboxReader.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Format.h"
#include "game/economy/DesignTable.h"
#include "game/economy/Draw.h"
#include "game/economy/LootBoxManager.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using Engine::Format;
using Engine::Log::Error;
using StringExt::ToLower;

namespace CSVLootboxReader {
namespace {

struct Tables {
    std::vector<NewLootboxReward> lootboxes;
    std::vector<FreeBoxDropRateInfo> freeBoxDropRates;
};
Engine::PerRun<Tables> loaded;

// Works for const and mutable lists alike. The result points into the vector, so adding a bag may
// invalidate it.
template <class Lootboxes>
auto Find(Lootboxes& lootboxes, std::string_view key) {
    const auto found = std::ranges::find(lootboxes, key, &NewLootboxReward::key);
    return found == lootboxes.end() ? nullptr : &*found;
}

// Expects the kind in lower case. Null for an unknown one, which ReadChannels logs and leaves out.
std::shared_ptr<LootboxLabel> MakeLabel(std::string_view kind) {
    if (kind == "xp min") return std::make_shared<LootboxExperienceLabel>();
    if (kind == "bike part") return std::make_shared<LootboxBikePartLabel>();
    if (kind == "rider gear") return std::make_shared<LootboxRiderGearLabel>();
    if (kind == "bike decal") return std::make_shared<LootboxBikeDecalLabel>();
    if (kind == "color") return std::make_shared<LootboxColorLabel>();
    if (kind == "wheels and tires decals") return std::make_shared<WheelsAndTiresDecalsLabel>();
    return nullptr;
}

// Reads the lines of a bag up to an empty one.
std::vector<LootboxChannel> ReadChannels(CSVReaderStreamingAssets& table) {
    std::vector<LootboxChannel> channels;
    std::string head;
    while (table.ReadNextLine() && !(head = ToLower(table.GetNextString())).empty()) {
        if (head.find("channel") != head.npos) {
            // A channel without a percentage is logged but kept with a chance of 0, so that the
            // labels below it do not fall to the channel above.
            const auto percent = StringExt::NumberBefore(head, '%');
            if (!percent) Error(table.place() + ": Cannot find channel percentage string for lootbox: ");
            channels.push_back({table.place(), percent.value_or(0), {}});
            continue;
        }
        const std::string kind = ToLower(table.GetNextString());
        const auto label = MakeLabel(kind);
        if (!label) {
            Error(table.place() + ": Channel | Cannot find any item type for lootbox : " + kind);
            continue;
        }
        // A label takes two lines: its kind stands in the upper one, its chance and then its own
        // values in the lower one. The chance must be read first, since Read goes on from the cell
        // after it.
        if (!table.ReadNextLine()) throw Engine::FormatError("The table ends within a label");
        label->labelDropChance = table.GetNextPercentageInt(0);
        label->place = table.place();
        label->Read(table);
        // A label above the first channel is read all the same, to get past its lines, and then
        // dropped.
        if (!channels.empty()) channels.back().labels.push_back(label);
    }
    return channels;
}

void ReadLootbox(CSVReaderStreamingAssets& table, Tables& all) {
    const std::string key = table.GetNextString();
    if (key.empty()) return;
    // Both bag files fill the same list, so a key may occur only once in the two together.
    if (Find(all.lootboxes, key)) throw Engine::FormatError("There are two of \"" + key + '"');
    all.lootboxes.push_back({key, ReadChannels(table)});
}

}  // namespace

Reward NewLootboxReward::GetReward(int tier) const {
    Reward reward;
    for (const LootboxChannel& channel : channels) {
        // Channels without labels must be left out here, because the fallback below takes the
        // first label.
        if (channel.labels.empty() || !Draw::Happens(channel.channelDropChance)) continue;
        // When the draw by weight yields nothing, the first label is rolled instead.
        const auto* label = Draw::Weighted(
            channel.labels,
            [](const std::shared_ptr<const LootboxLabel>& one) { return one->labelDropChance; });
        (label ? *label : channel.labels.front())->Roll(tier, reward);
    }
    return reward;
}

std::vector<std::string> NewLootboxReward::ErrorCheck() const {
    std::vector<std::string> faults;
    if (channels.empty()) faults.push_back("Lootbox:" + key + ", have no channels.");
    for (const LootboxChannel& channel : channels) {
        if (channel.labels.empty()) faults.push_back(channel.place + ": LootboxChannel have no labels.");
        // Only labels have to add up to 100; channels are independent of each other. Labels of 60
        // and 30 are reported as 90%, and a channel without labels is reported twice, the second
        // time as 0%.
        int sum = 0;
        for (const auto& label : channel.labels) {
            sum += label->labelDropChance;
            if (const std::string fault = label->ErrorCheck(); !fault.empty())
                faults.push_back(label->place + ": " + fault);
        }
        if (sum != 100)
            faults.push_back(channel.place +
                             Format(": Channel labels does not have correct total percentage {0}%", sum));
    }
    return faults;
}

Engine::Promise<> Load(Engine::Component& listener) {
    Tables all;
    const auto readLootbox = [&](CSVReaderStreamingAssets& table) { ReadLootbox(table, all); };
    // The second table has another one at its right, between empty cells.
    const auto readDropRate = [&, hasBegun = false,
                               hasEnded = false](CSVReaderStreamingAssets& line) mutable {
        // The flags last from line to line: the first filled Tier cell begins the table and the
        // next empty one ends it for good. Cells of "", "Current", "Next", "" and "Other" thus
        // give two rows.
        const std::string rule = ToLower(line.At("Tier").GetNextString());
        hasEnded |= hasBegun && rule.empty();
        hasBegun |= !rule.empty();
        if (!hasBegun || hasEnded) return;
        // 0 stands for the current tier, 1 for the next and 2 for any other rule.
        const int typeOfTier = rule.find("current") != rule.npos ? 0 : rule.find("next") != rule.npos ? 1 : 2;
        const auto rarity = LootBoxManager::GetBoxRarityEnum(line.At("Rarity").GetNextString());
        all.freeBoxDropRates.push_back({typeOfTier, rarity, line.At("Chance").GetNextPercentageDouble(0)});
    };
    // The free file is listed twice, because each of its two tables needs a callback of its own.
    std::vector<DesignTable> tables{{"Lootbox Distribution.csv", 16, 1, readLootbox},
                                    {"Free Lootbox Distribution.csv", 16, 1, readLootbox},
                                    {"Free Lootbox Distribution.csv", 16, 1, readDropRate}};
    // The callbacks refer to `all`, so it may be moved away only after the reading. If that
    // throws, `loaded` keeps what it had.
    co_await DesignTable::Read(listener, std::move(tables));
    *loaded = std::move(all);
}

const std::vector<NewLootboxReward>& lootboxes() {
    return loaded->lootboxes;
}

const NewLootboxReward* GetLootbox(std::string_view key) {
    return Find(loaded->lootboxes, key);
}

const std::vector<FreeBoxDropRateInfo>& allFreeBoxDropRates() {
    return loaded->freeBoxDropRates;
}

const FreeBoxDropRateInfo* GetRandomFreeBoxDropRateInfo() {
    const auto& rates = loaded->freeBoxDropRates;
    const auto* drawn = Draw::Weighted(rates, &FreeBoxDropRateInfo::dropChance);
    // The first row stands in when the draw yields nothing, but only if there is a row at all.
    return drawn || rates.empty() ? drawn : &rates.front();
}

}  // namespace CSVLootboxReader
