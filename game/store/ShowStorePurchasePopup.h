#pragma once

#include "game/economy/StoreManager.h"
#include "game/menus/Popup.h"
#include "game/store/DisplayItemWidget.h"

struct RiderGearSet;

/// What the player has just bought: he can wear it at once.
class ShowStorePurchasePopup : public Popup<ShowStorePurchasePopup> {
public:
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::SceneObject> contentParent, equipAllButton, sideArrows;

    void Init(const StoreManager::StoreOffer& offer, const StoreManager::Purchase& purchase);

    void OnFrame() override;
    void OnClickEquipAll();

    ENGINE_DESCRIBE(ShowStorePurchasePopup, (Popup), title, contentParent, equipAllButton, sideArrows,
                    OnClickEquipAll)

private:
    std::vector<Engine::Ref<DisplayItemWidget>> displays;
    const RiderGearSet* gearSet = nullptr;  ///< that the things are; none for anything else
    double allTaken = 0;                    ///< for how long everything has been equipped or claimed
};
