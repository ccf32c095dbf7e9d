#pragma once

#include "game/economy/CSVRewardManager.h"
#include "game/economy/LootBox.h"
#include "game/menus/Popup.h"
#include "game/menus/store/LootBoxItemInfo.h"

/// Tells what can be in a gear bag or an offer, and how likely each thing is.
class LootBoxInfoPopup : public Popup<LootBoxInfoPopup> {
public:
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<Engine::SceneObject> channels;

    void Init(const LootBoxManager::LootBox& lootBox);
    void Init(const CSVRewardManager::CSVReward& reward, const std::string& titleLocalizationKey);

    void OnFrame() override;

    ENGINE_DESCRIBE(LootBoxInfoPopup, (Popup), titleLabel, channels)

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
    size_t shownChannels = 0;  ///< one more in each frame, so that long lists hold nothing up
};
