/*
 * Holds just the type macro, as the popup adds no methods.
 */
#include "game/menus/ActionSuccessPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(ActionSuccessPopup)
