#pragma once

#include "game/garage/InventoryRiderTab.h"
#include "game/menus/Menu.h"

#include <functional>

class GameMode;

/// The garage's page for the rider. It can also lie over a race, which waits for it and then shows what the
/// player has put on.
class RiderCustomizeMenu : public Menu<RiderCustomizeMenu> {
public:
    Engine::Ref<InventoryRiderTab> riderTab;
    std::function<void()> onClose;  ///< once, when it is no longer seen

    static void OpenOver(GameMode& race);

    std::string localizedTitle() const override;
    /// In place of ways that would lead out of a race.
    bool showsWallet() const override { return true; }
    void BeforeEnter() override { riderTab->OnEnter(); }
    void OnLeave() override;

    ENGINE_DESCRIBE(RiderCustomizeMenu, (Menu), riderTab)
};
