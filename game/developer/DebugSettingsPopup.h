#pragma once

#include "engine/ui/Text.h"
#include "game/developer/DebugSettingsList.h"
#include "game/menus/Popup.h"
#include "game/race/EngineAudio.h"

/// What developers can change while the game runs, see DeveloperSettings.
class DebugSettingsPopup : public Popup<DebugSettingsPopup> {
public:
    Engine::Ref<Engine::Text> titleLabel;
    Engine::Ref<DebugSettingsList> list;
    Engine::Ref<EngineAudio> engine;  ///< to listen to

    ENGINE_DESCRIBE(DebugSettingsPopup, (Popup), titleLabel, list, engine)
};
