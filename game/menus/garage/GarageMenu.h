#pragma once

#include "game/menus/Menu.h"
#include "game/menus/garage/InventoryBikeTab.h"

/// Where the player works on his bike and chooses what he wears.
class GarageMenu : public Menu<GarageMenu> {
public:
    Engine::Ref<InventoryBikeTab> bikeTab;
    std::vector<Engine::Ref<InventoryTab>> garageTabs;

    /// Shows a bike and its rider behind the garage.
    static void Show(const ZarvoNet::Qrux::UserData::Equipment& equipment);

    std::string localizedTitle() const override;
    void BeforeEnter() override;
    void OnLeave() override;
    void OnClickClose() override;
    void OnClickChangePage(int newPage);
    /// Does something when the player has decided about the parts that he picked but did not equip; not when
    /// he goes on picking.
    void ShowEquipDialog(Action callback);

    ENGINE_DESCRIBE(GarageMenu, (Menu), bikeTab, garageTabs, OnClickChangePage)

private:
    Engine::Ref<InventoryTab> currentTab;
};
