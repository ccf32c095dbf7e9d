#include "game/menus/garage/InventoryItem.h"

#include "engine/data/Type.h"

ENGINE_TYPE(InventoryItem)
