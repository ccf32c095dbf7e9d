#pragma once

#include "engine/ui/Text.h"
#include "game/economy/BikePart.h"
#include "game/economy/RewardResult.h"
#include "game/showroom/ThingPicture.h"

/// A card out of a gear bag, which the player turns.
class LootBoxRewardPopupReward : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> front, back;  ///< one of them shows
    Engine::Ref<Engine::Picture> bag;              ///< on the back: where the card comes from
    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Text> prefixRewardNameLabel, nameRewardNameLabel;
    Engine::Ref<Engine::SceneObject> duplicate, infoButton, betterArrow;
    Engine::Ref<Engine::Text> duplicateLabel;

    void Initialize(const RewardResult::ItemResult& newItem);
    bool isOpen() const { return wasOpened; }
    /// Whether its front is seen, and not still being turned.
    bool isSeen() const;

    void OnFrame() override;
    void OnClickOpenCard();
    void OnClickInformation();

    ENGINE_DESCRIBE(LootBoxRewardPopupReward, (Engine::Component), front, back, bag, picture,
                    prefixRewardNameLabel, nameRewardNameLabel, duplicate, infoButton, betterArrow,
                    duplicateLabel, OnClickOpenCard, OnClickInformation)

private:
    RewardResult::ItemResult item;
    const BikePart* part = nullptr;  ///< that it is; none for anything else
    bool wasOpened = false;
};
