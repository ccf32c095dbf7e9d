/*
 * Loads item groups and reward tables and rolls rewards from them. RewardReader turns group names
 * into pointers while it reads, so the groups must be in place before the first reward line. A
 * roll goes down from channel to label to item group to item, and Add books the item as currency,
 * experience or a counted item. GetAllRewards and GetDropChances walk the same tree without
 * drawing. They all work on the shared `loaded`, which Load fills at its end.
 */
#include "game/economy/CSVRewardManager.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Format.h"
#include "game/economy/DesignTable.h"
#include "game/economy/Draw.h"
#include "game/foundation/RandomExt.h"
#include "game/foundation/StringExt.h"

#include <numeric>

using Engine::Format;
using Engine::OrderedMap;
using StringExt::ToLower;

namespace CSVRewardManager {
namespace {

// The labels of the rewards point at groups in itemGroups. These must therefore stay where they
// are as long as the rewards are in use, also when both maps move into `loaded` together.
struct Tables {
    OrderedMap<std::string, ItemGroup> itemGroups;
    OrderedMap<std::string, CSVReward> rewards;
};
Engine::PerRun<Tables> loaded;

void ReadItemGroup(CSVReaderStreamingAssets& line, Tables& tables) {
    ItemGroup group{.name = line.GetNextString()};
    // Groups are found by the lower case name, as RewardReader lowers it too; the name as written
    // is kept for messages. All group files share one map, so a name that comes back in another
    // file also ends the load.
    const std::string key = ToLower(group.name);
    if (tables.itemGroups.contains(key)) throw Engine::FormatError("There are two groups \"" + key + '"');
    // The rest of the row are items. Gaps are skipped, while repeated items are kept, since they
    // raise the chance of that item.
    while (!line.EndOfRow())
        if (std::string item = line.GetNextString(); !item.empty()) group.items.push_back(std::move(item));
    tables.itemGroups[key] = std::move(group);
}

// Goes through the lines of one file. A line says only what differs from the one above: its reward, channel
// and label hold until the next ones.
class RewardReader {
public:
    RewardReader(std::string file, Tables& result) : fileName(std::move(file)), tables(&result) {}

    void Read(CSVReaderStreamingAssets& line) {
        // Tells an empty cell from a chance of 0, which is a real value and does begin a channel
        // or label.
        constexpr double absent = -1;
        const std::string rewardName = ToLower(line.At("Reward").GetNextString());
        const int channelNumber = line.At("Channel").GetNextInt(0);
        const double channelChance = line.At("Channel chance").GetNextPercentageDouble(absent);
        const std::string labelName = line.At("Label").GetNextString();
        const double labelChance = line.At("Label chance").GetNextPercentageDouble(absent);
        const std::string groupName = ToLower(line.At("Item group").GetNextString());
        const auto group = tables->itemGroups.find(groupName);
        const bool isKnown = group != tables->itemGroups.end();

        // Each level can begin only together with the ones below it. A line with a reward name and
        // both chances begins all three; one with just a label chance of 50 begins another label
        // in the same channel; one with neither chance adds an item group to the current label. A
        // reward name without both chances begins nothing.
        const bool beginsLabel = labelChance != absent,
                   beginsChannel = beginsLabel && channelChance != absent;
        const bool beginsReward = beginsChannel && !rewardName.empty();
        // Has to come before the channel, which is added to whatever `reward` points at.
        if (beginsReward) Begin(rewardName, line);
        if (beginsChannel) {
            // With an unknown group the channel goes to lostChannel, and so do the labels below it
            // until the next channel. A channel that is kept therefore gets a label and an item
            // group from its very first line, which is why Roll may call front() on both lists.
            channel = isKnown ? &reward->channels.emplace_back() : &(lostChannel = {});
            channel->name = std::to_string(channelNumber);
            channel->place = line.place();
            channel->dropChance = channelChance;
        }
        if (beginsLabel) {
            // Adding may move the older labels, so only the newest is pointed at. A new channel
            // brings a new label in the same line, so `label` does not stay behind in the channel
            // before.
            label = isKnown ? &channel->labels.emplace_back() : &(lostLabel = {});
            label->name = labelName;
            label->place = line.place();
            label->dropChance = labelChance;
        }
        // Before the first label of a file this writes to lostLabel, and so has no effect.
        if (isKnown) {
            const int amount = line.At("Amount").GetNextInt(0);
            const double chance = line.At("Chance").GetNextPercentageDouble(0);
            label->itemGroupTuples.push_back({&group->second, amount, chance});
        } else if (beginsReward) {
            // Begin has already entered the reward, unless its name was taken. Its key is thus
            // known even if no channel follows, and it then rolls an empty Reward.
            Engine::Log::Error(line.place() + ": " +
                               Format("Reward({0}) cannot find ItemGroup({1}), fix Sheets! FileName: {2}",
                                      rewardName, groupName, fileName));
        } else {
            Engine::Log::Error(
                line.place() + ": " +
                Format("Cannot find the itemGroup: {0} from the reward: {1}, Channel:{2}, labelName:{3}, "
                       "filename:{4}",
                       groupName, rewardName, channelNumber, labelName, fileName));
        }
    }

private:
    // The first reward of a name stands, also across files, since all readers share one Tables.
    // Unlike a repeated group, a repeated reward does not stop the load: its lines go to
    // lostReward.
    void Begin(const std::string& name, const CSVReaderStreamingAssets& line) {
        if (tables->rewards.contains(name)) {
            Engine::Log::Error(line.place() + ": An Item with the same key has already been added: key: " +
                               name + ", fileName: " + fileName);
            reward = &lostReward;
        } else {
            reward = &tables->rewards[name];
            reward->name = name;
        }
    }

    std::string fileName;
    Tables* tables;
    // What is wrong, and what stands below it, leads nowhere.
    CSVReward lostReward;
    Channel lostChannel;
    Label lostLabel;
    // These point into the object itself, so a copied reader would write to the lost entries of
    // the one it was copied from.
    CSVReward* reward = &lostReward;
    Channel* channel = &lostChannel;
    Label* label = &lostLabel;
};

// The three currency names must match exactly; everything else counts as an item id. Amounts add
// up, so 100 and 50 soft currency from two channels make 150.
void Add(Reward& reward, const std::string& item, int amount) {
    if (item == "soft_currency")
        reward.soft += amount;
    else if (item == "hard_currency")
        reward.hard += amount;
    else if (item == "xp_item")
        reward.xp += amount;
    else
        reward.AddItem(item, amount);
}

// For callers to whom a missing key is an error. GetReward asks GetCsvReward instead and stays
// silent.
const CSVReward* GetKnownReward(std::string_view rewardKey) {
    const CSVReward* reward = GetCsvReward(rewardKey);
    if (!reward) Engine::Log::Error("No reward found with key: " + std::string(rewardKey));
    return reward;
}

template <class Entries>
double SumOfChances(const Entries& entries) {
    // The start value has to be a double: with an int 0 the sum would be cut at each step, 33.5 to
    // 33.
    return std::accumulate(entries.begin(), entries.end(), 0.0,
                           [](double sum, const auto& entry) { return sum + entry.dropChance; });
}

}  // namespace

// Chances play no part here, so even entries with a chance of 0 are listed. An item that stands in
// two groups comes twice, each time with the amount of its entry.
std::vector<std::pair<std::string, int>> CSVReward::AllItems() const {
    std::vector<std::pair<std::string, int>> all;
    for (const Channel& channel : channels)
        for (const Label& label : channel.labels)
            for (const auto& entry : label.itemGroupTuples)
                for (const std::string& item : entry.itemGroup->items) all.emplace_back(item, entry.amount);
    return all;
}

Reward CSVReward::Roll() const {
    Reward reward;
    // Channels are tossed for one by one, so a reward can be empty or hold something from several
    // of them, but at most one draw from each.
    for (const Channel& channel : channels) {
        if (!Draw::Happens(channel.dropChance)) continue;
        const Label* label = Draw::Weighted(channel.labels, &Label::dropChance);
        // When no label or item group can be drawn by weight, the first one is taken. RewardReader
        // makes sure that there is one.
        if (!label) label = &channel.labels.front();
        const auto* entry = Draw::Weighted(label->itemGroupTuples, &Label::ItemGroupTuple::dropChance);
        if (!entry) entry = &label->itemGroupTuples.front();
        // A group may have no items; the channel then gives nothing, though it came up.
        if (entry->itemGroup->items.empty())
            Engine::Log::Warning("ItemGroup(" + entry->itemGroup->name + "): does not contain any items");
        else
            Add(reward, RandomExt::Element(entry->itemGroup->items), entry->amount);
    }
    return reward;
}

Engine::Promise<> Load(Engine::Component& listener) {
    Tables all;
    std::vector<DesignTable> tables;
    // The groups are listed before the rewards, which look them up line by line.
    for (const std::string& file : itemGroupFileNames())
        tables.push_back(
            {file, 500, 1, [&all](CSVReaderStreamingAssets& line) { ReadItemGroup(line, all); }});
    // A reader remembers its reward, channel and label between lines, so it is held by a shared
    // pointer and not copied. Each file gets a new one, so that its first lines cannot continue
    // the last reward of another file.
    for (const std::string& file : rewardFileNames())
        tables.push_back({file, 15, 1,
                          [reader = std::make_shared<RewardReader>(file, all)](
                              CSVReaderStreamingAssets& line) { reader->Read(line); }});
    // The callbacks write to `all` until this is done; a failed load leaves `loaded` untouched.
    co_await DesignTable::Read(listener, std::move(tables));
    *loaded = std::move(all);
}

const std::vector<std::string>& itemGroupFileNames() {
    static const std::vector<std::string> names{
        "Bike Parts Bars Item Groups.csv",
        "Individual Bars Item Groups.csv",
        "Individual Engines Item Groups.csv",
        "Individual Wheels Item Groups.csv",
        "Individual Tires Item Groups.csv",
        "Individual Plastics Item Groups.csv",
        "Individual Exhausts Item Groups.csv",
        "Individual Suspensions Item Groups.csv",
        "Individual Ecus Item Groups.csv",
        "Bike parts Engines Item Groups.csv",
        "Bike parts Wheels Item Groups.csv",
        "Bike parts Tires Item Groups.csv",
        "Bike parts Plastics Item Groups.csv",
        "Bike parts Exhausts Item Groups.csv",
        "Bike parts Suspensions Item Groups.csv",
        "Bike parts Ecus Item Groups.csv",
        "Decal General Groups Item Groups.csv",
        "Decals Branded Item Groups.csv",
        "Colors Item Groups.csv",
        "Rider Gear Item Groups.csv",
        "Resources Item Groups.csv",
        "Zone Rewards Item Groups.csv",
    };
    return names;
}

// A reward key may stand in only one of these files, because they fill one map.
const std::vector<std::string>& rewardFileNames() {
    static const std::vector<std::string> names{
        "Career one Rewards.csv",
        "Career two Rewards.csv",
        "Career three Rewards.csv",
        "Career four Rewards.csv",
        "Career five Rewards.csv",
        "Career six Rewards.csv",
        "Career seven Rewards.csv",
        "Career eight Rewards.csv",
        "Daily goals Rewards.csv",
        "Career challenges Rewards.csv",
        "Full Rider Gear Sets Rewards.csv",
        "Resource Packs Rewards.csv",
        "Full Bike Decal Sets Rewards.csv",
        "Full Bike Part Sets Rewards.csv",
        "Gacha Rewards.csv",
        "Rotating Rewards.csv",
        "Welcome Rewards.csv",
        "Event Rewards.csv",
    };
    return names;
}

const OrderedMap<std::string, CSVReward>& csvRewards() {
    return loaded->rewards;
}

// The key is looked up as it is, without lowering it. The result points into `loaded` and must not
// be kept across another Load.
const CSVReward* GetCsvReward(std::string_view rewardKey) {
    const auto found = loaded->rewards.find(rewardKey);
    return found == loaded->rewards.end() ? nullptr : &found->second;
}

std::optional<Reward> GetReward(std::string_view rewardKey) {
    const CSVReward* reward = GetCsvReward(rewardKey);
    return reward ? std::optional(reward->Roll()) : std::nullopt;
}

// Sums up alternatives too: if a label has two groups of 100 soft currency each, this gives 200,
// while a roll gives 100.
std::optional<Reward> GetAllRewards(std::string_view rewardKey) {
    const CSVReward* reward = GetKnownReward(rewardKey);
    if (!reward) return std::nullopt;
    Reward all;
    for (const auto& [item, amount] : reward->AllItems()) Add(all, item, amount);
    return all;
}

std::optional<std::vector<DropChances>> GetDropChances(std::string_view rewardKey) {
    const CSVReward* reward = GetKnownReward(rewardKey);
    if (!reward) return std::nullopt;
    std::vector<DropChances> all;
    for (const Channel& channel : reward->channels) {
        // A channel gets its entry even when it has no items, so that positions match those in the
        // reward.
        DropChances& chances = all.emplace_back();
        // Multiplies the chances on the way down and shares the result among the items. With a
        // channel of 50%, a label of 40%, a group of 100% and four items, each has 100 * 0.5 * 0.4
        // * 1 / 4 = 5%; an item that is there twice gets 10%. This holds if labels and groups add
        // up to 100, as ErrorCheck demands.
        for (const Label& label : channel.labels)
            for (const auto& entry : label.itemGroupTuples)
                for (const std::string& item : entry.itemGroup->items)
                    chances[item] += 100 * (channel.dropChance / 100) * (label.dropChance / 100) *
                                     (entry.dropChance / 100) /
                                     static_cast<double>(entry.itemGroup->items.size());
    }
    return all;
}

std::string GetDropChancesToString(std::string_view rewardKey) {
    std::string text;
    int number = 0;
    // value_or returns the vector by value, which keeps it alive for the whole loop; a reference
    // into the temporary optional would not. An unknown key gives an empty text.
    for (const DropChances& channel : GetDropChances(rewardKey).value_or(std::vector<DropChances>())) {
        text += Format("Channel {0}: \n", ++number);
        for (const auto& [item, chance] : channel) text += Format("{0} = {1}%\n", item, chance);
    }
    return text;
}

std::vector<std::string> ErrorCheck() {
    std::vector<std::string> faults;
    for (const auto& [key, reward] : csvRewards())
        for (const Channel& channel : reward.channels) {
            // The comparison is exact: three labels of 33.33 make 99.99 and are reported. The
            // chances of the channels themselves are not added up, since they do not share
            // anything.
            if (const double sum = SumOfChances(channel.labels); sum != 100)
                faults.push_back(channel.place +
                                 Format(": The drop chance for labels is not 100% in reward({0}) in "
                                        "channel({1}). The drop chance is {2}%",
                                        key, channel.name, sum));
            for (const Label& label : channel.labels)
                if (const double sum = SumOfChances(label.itemGroupTuples); sum != 100)
                    faults.push_back(label.place +
                                     Format(": The drop chance for item groups is not 100% in reward({0}) in "
                                            "channel({1}) in label({2}). The drop chance is {3}%",
                                            key, channel.name, label.name, sum));
        }
    return faults;
}

}  // namespace CSVRewardManager
