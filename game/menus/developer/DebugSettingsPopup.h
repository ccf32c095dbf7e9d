#pragma once

#include "engine/ui/Text.h"
#include "game/menus/Popup.h"
#include "game/menus/developer/DebugSettingsList.h"

/// What developers can change while the game runs, see DeveloperSettings.
class DebugSettingsPopup : public Popup<DebugSettingsPopup> {
public:
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<DebugSettingsList> list;

    ENGINE_DESCRIBE(DebugSettingsPopup, (Popup), titleLabel, list)
};
