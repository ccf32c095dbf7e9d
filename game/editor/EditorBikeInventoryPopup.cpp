/*
 * Leaves the popup by way of the bike page's equip dialog, whose callback closes it.
 */
#include "game/editor/EditorBikeInventoryPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(EditorBikeInventoryPopup)

void EditorBikeInventoryPopup::OnClickBack() {
    bikeTab->ShowEquipDialog([this] { Close(); });
}
