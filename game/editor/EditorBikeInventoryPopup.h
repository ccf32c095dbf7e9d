#pragma once

#include "game/garage/InventoryBikeTab.h"
#include "game/menus/Popup.h"

/// The garage's page for the bike, for those who try a track.
class EditorBikeInventoryPopup : public Popup<EditorBikeInventoryPopup> {
public:
    Engine::Ref<InventoryBikeTab> bikeTab;

    void BeforeEnter() override { bikeTab->OnEnter(); }
    void BeforeLeave() override { bikeTab->OnLeave(); }
    void OnClickBack() override;

    ENGINE_DESCRIBE(EditorBikeInventoryPopup, (Popup), bikeTab)
};
