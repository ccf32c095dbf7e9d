#pragma once

#include "game/garage/InventoryTab.h"

/// Will hold what the rider does on the podium.
class InventoryPosesTab : public InventoryTab {
public:
    /// The camera sees the whole stage again.
    void OnLeave() override;

    ENGINE_DESCRIBE(InventoryPosesTab, (InventoryTab))
};
