#pragma once

#include "game/economy/LootBox.h"
#include "game/menus/Popup.h"
#include "game/store/LootBoxRewardPopupGearBag.h"
#include "game/store/LootBoxRewardPopupReward.h"

/// What was in a gear bag. The player has it already: here the cards fly out and he turns them.
class LootBoxRewardPopup : public Popup<LootBoxRewardPopup> {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<LootBoxRewardPopupGearBag> gearBox;
    Engine::Ref<Engine::SceneObject> cards;
    Engine::Ref<Engine::SceneObject> hint, claimButton;  ///< one of them shows

    void Init(const RewardResult& rewardResult, const std::string& bagNameKey);
    bool areCardsOpen() const;
    /// Turns the cards before it closes: nobody else tells what was in the bag.
    void OnClickBack() override;
    /// Opens one of the player's bags. When he cannot pay for it, he is offered what he lacks.
    static void OpenBox(const std::optional<LootBoxManager::LootBox>& box);

    void OnFrame() override;

    ENGINE_DESCRIBE(LootBoxRewardPopup, (Popup), title, gearBox, cards, hint, claimButton)

private:
    void FitCards();
    void OpenBag(LootBoxManager::BoxRarity rarity);

    std::vector<Engine::Ref<LootBoxRewardPopupReward>> rewardCards;
};
