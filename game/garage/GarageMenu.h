#pragma once

#include "game/garage/InventoryBikeTab.h"
#include "game/menus/Menu.h"

/// Where the player works on his bike and chooses what he wears.
class GarageMenu : public Menu<GarageMenu> {
public:
    Engine::Ref<TabBar> pages;
    Engine::Ref<InventoryBikeTab> bikeTab;
    std::vector<Engine::Ref<InventoryTab>> garageTabs;

    /// Shows a bike and its rider behind the garage.
    static void Show(const ZarvoNet::Qrux::UserData::Equipment& equipment);

    std::string localizedTitle() const override;
    void BeforeEnter() override;
    void OnLeave() override;
    void OnClickClose() override;
    void OnClickChangePage(int newPage);
    void ShowEquipDialog(Action callback) { bikeTab->ShowEquipDialog(std::move(callback)); }

    ENGINE_DESCRIBE(GarageMenu, (Menu), pages, bikeTab, garageTabs, OnClickChangePage)

private:
    Engine::Ref<InventoryTab> currentTab;
};
