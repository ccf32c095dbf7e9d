#pragma once

#include "engine/core/Promise.h"
#include "game/developer/DebugSettingsList.h"
#include "game/menus/Popup.h"

#include <string>
#include <vector>

/// The tracks of one of the server's packs, each of which can be raced on at once.
class DebugTracksPopup : public Popup<DebugTracksPopup> {
public:
    Engine::Ref<DebugSettingsList> tracks;

    void Init(std::string packId);
    /// Rejected when the pack is empty.
    static Engine::Promise<std::vector<std::string>> DownloadDebugLevelPack(Engine::Component& listener,
                                                                            std::string packId);

    ENGINE_DESCRIBE(DebugTracksPopup, (Popup), tracks)

private:
    Engine::Promise<> Load(std::string packId);
};
