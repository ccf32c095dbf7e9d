#include "game/menus/MainMenu.h"

#include "engine/data/Type.h"

ENGINE_TYPE(MainMenu)
