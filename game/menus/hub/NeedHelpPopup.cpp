#include "game/menus/hub/NeedHelpPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(NeedHelpPopup)
