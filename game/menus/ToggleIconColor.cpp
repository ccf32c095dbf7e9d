/*
 * The work is done inline in the header, where the toggle is read anew in each frame.
 */
#include "game/menus/ToggleIconColor.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(ToggleIconColor)
