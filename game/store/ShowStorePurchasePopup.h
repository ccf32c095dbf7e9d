#pragma once

#include "game/economy/RewardResult.h"
#include "game/menus/Popup.h"
#include "game/store/DisplayItemWidget.h"

struct Reward;
struct RiderGearSet;

/// What the player has just bought or won: he can wear it at once.
class ShowStorePurchasePopup : public Popup<ShowStorePurchasePopup> {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::SceneObject> contentParent, equipAllButton, sideArrows;
    Engine::Ref<Engine::LocalisedText> equipAllText;

    /// `result` tells what of it he had before.
    void Init(const std::string& heading, const Reward& reward, const RewardResult& result = {});

    void OnFrame() override;
    void OnClickEquipAll();

    ENGINE_DESCRIBE(ShowStorePurchasePopup, (Popup), title, contentParent, equipAllButton, sideArrows,
                    equipAllText, OnClickEquipAll)

private:
    std::vector<Engine::Ref<DisplayItemWidget>> displays;
    const RiderGearSet* gearSet = nullptr;  ///< that the things are; none for anything else
    double allTaken = 0;                    ///< for how long everything has been equipped or claimed
};
