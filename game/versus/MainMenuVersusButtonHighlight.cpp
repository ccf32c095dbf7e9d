/*
 * Holds only the type entry of the highlight, whose methods are inline.
 */
#include "game/versus/MainMenuVersusButtonHighlight.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

ENGINE_TYPE(MainMenuVersusButtonHighlight)
