/*
 * Lists what a bag or an offer can give, channel by channel, with the chance of each thing in
 * percent. Both forms of Init only collect the entries in contents; OnFrame then builds the tiles
 * from them. For the player's own bag a copy is kept in box, which the slot shows and OnClickOpen
 * opens.
 */
#include "game/store/LootBoxInfoPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "game/economy/CSVLootboxReader.h"
#include "game/store/LootBoxRewardPopup.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(LootBoxInfoPopup)

namespace {

// Halves go to the even digit; trailing zeros are left out.
std::string PercentageOf(double value) {
    // Rounds to two decimals: 0.125 becomes 0.12, 0.375 becomes 0.38, and 0.004 becomes 0.
    return Localisation::Text("General/Percentage",
                              {{"0", Format("{0}", std::nearbyint(value * 100) / 100)}});
}

}  // namespace

void LootBoxInfoPopup::Init(const LootBoxManager::LootBox& lootBox, bool isStoreOffer) {
    titleLabel->text = Localisation::Text(lootBox.nameLocalizeKey);
    if (!isStoreOffer) {
        box = lootBox;
        ownBag->SetActive(true);
        // The channels give up as much width as the player's bag takes beside them.
        view->offsetMax.x -= ownBag->Find<Rectangle>()->size().x;
    }
    if (const auto* reward = lootBox.GetLootboxCSVReward())
        for (const auto& channel : reward->channels) {
            // The reference stays good while the items are added, because contents grows only at
            // the start of each round.
            auto& items =
                contents.emplace_back(Channel{static_cast<double>(channel.channelDropChance), {}}).items;
            // Drop chances are fractions here, hence the factor of 100. Entries without a chance
            // or without a thing to show are left out.
            for (const auto& label : channel.labels)
                for (const auto& [example, data] : label->GetGenericItemsAndDropChances(lootBox.tier))
                    if (const auto things = Thing::Of(example); data.dropChance > 0 && !things.empty())
                        items.push_back({things.front(), data.title, 100 * data.dropChance});
        }
}

void LootBoxInfoPopup::Init(const CSVRewardManager::CSVReward& reward,
                            const std::string& titleLocalizationKey) {
    titleLabel->text = Localisation::Text(titleLocalizationKey);
    for (const auto& channel : reward.channels) {
        auto& items = contents.emplace_back(Channel{channel.dropChance, {}}).items;
        for (const auto& label : channel.labels)
            for (const auto& entry : label.itemGroupTuples) {
                // An id that is in the group several times gets one tile, with a chance that is
                // larger accordingly.
                OrderedMap<std::string, int> frequencies;
                for (const std::string& id : entry.itemGroup->items) ++frequencies[id];
                for (const auto& [id, frequency] : frequencies) {
                    const Thing thing{id, entry.amount};
                    // Both drop chances are in percent, so one of them is divided by 100. With 50
                    // for the label, 40 for the entry and an id that fills 2 of 4 places, the
                    // share is 0.5 * 40 * 2 / 4 = 10.
                    const double share = label.dropChance / 100 * entry.dropChance * frequency /
                                         static_cast<double>(entry.itemGroup->items.size());
                    const std::string count =
                        thing.isItem() && thing.amount > 1 ? Format("{0}x ", thing.amount) : "";
                    items.push_back({thing, count + thing.name(), share});
                }
            }
    }
}

void LootBoxInfoPopup::OnClickOpen() {
    // box is still read after this, so the popup has to outlive the call.
    Close();
    LootBoxRewardPopup::OpenBox(box);
}

void LootBoxInfoPopup::OnFrame() {
    const double now = Application::Current().clock.unscaledTime;
    // Only the player's own bag has a slot to renew, once a second and also while the game's time
    // is scaled.
    if (box && now >= nextUpdate) {
        nextUpdate = now + 1;
        slot->Show(box);
    }
    // The count goes up before Add runs, so Add can use it as the number of the channel, beginning
    // with 1.
    if (shownChannels < contents.size()) Add(contents[shownChannels++]);
}

void LootBoxInfoPopup::Add(const Channel& channel) {
    SceneObject& shelf = Resources::Load<Template>("Store/Channel")->Instantiate(channels.get());
    shelf.FindInChildren<Engine::Text>()->text = Localisation::Text(
        channel.percentage == 100 ? "Menus/Bags/Guaranteed" : "Menus/Bags/Chance",
        {{"NUMBER", std::to_string(shownChannels)}, {"CHANCE", Format("{0}", channel.percentage)}});
    for (const Item& item : channel.items) {
        auto& tile = *Resources::Load<Template>("Store/ChannelItem")
                          ->Instantiate(shelf.FindChild("Items"))
                          .Find<LootBoxItemInfo>();
        tile.picture->Show(item.thing);
        tile.titleLabel->text = item.title;
        tile.percentageLabel->text = PercentageOf(item.percentage);
    }
}
