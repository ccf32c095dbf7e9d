/*
 * Brings the podium background back when the player leaves this page.
 */
#include "game/garage/InventoryPosesTab.h"

#include "engine/data/Type.h"
#include "game/showroom/MenuBackground.h"

ENGINE_TYPE(InventoryPosesTab)

void InventoryPosesTab::OnLeave() {
    MenuBackground::Load().ShowPodiumBackground();
}
