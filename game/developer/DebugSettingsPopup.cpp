/*
 * Registers the popup's type; its rows are added by DeveloperSettings::Open.
 */
#include "game/developer/DebugSettingsPopup.h"

#include "engine/data/Type.h"

ENGINE_TYPE(DebugSettingsPopup)
