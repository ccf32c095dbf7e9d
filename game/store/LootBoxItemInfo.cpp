/*
 * Defines the engine type of the tiles that LootBoxInfoPopup fills.
 */
#include "game/store/LootBoxItemInfo.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(LootBoxItemInfo)
