#pragma once

#include "game/economy/CSVRewardManager.h"
#include "game/economy/LootBox.h"
#include "game/menus/Popup.h"
#include "game/store/LootBoxItemInfo.h"
#include "game/store/LootBoxSlot.h"

/// Tells what can be in a gear bag or an offer, and how likely each thing is.
class LootBoxInfoPopup : public Popup<LootBoxInfoPopup> {
public:
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<Engine::SceneObject> channels;
    Engine::Ref<Engine::Rectangle> view;  ///< of the channels

    // The player's own bag, beside them.
    Engine::Ref<Engine::SceneObject> ownBag;
    Engine::Ref<LootBoxSlot> slot;

    /// The player can open his own bags here, but not those that the store gives away.
    void Init(const LootBoxManager::LootBox& lootBox, bool isStoreOffer);
    void Init(const CSVRewardManager::CSVReward& reward, const std::string& titleLocalizationKey);

    void OnFrame() override;
    void OnClickOpen();

    ENGINE_DESCRIBE(LootBoxInfoPopup, (Popup), titleLabel, channels, view, ownBag, slot, OnClickOpen)

private:
    struct Item {
        Thing thing;
        std::string title;
        double percentage;
    };
    struct Channel {
        double percentage;
        std::vector<Item> items;
    };

    void Add(const Channel& channel);

    std::vector<Channel> contents;
    std::optional<LootBoxManager::LootBox> box;  ///< the player's own
    double nextUpdate = 0;
    size_t shownChannels = 0;  ///< one more in each frame, so that long lists hold nothing up
};
