/*
 * The component has no behaviour of its own, so only its type macro stands here.
 */
#include "game/menus/boards/BoardTab.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(BoardTab)
