#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "game/developer/DebugSettingsList.h"
#include "game/menus/Popup.h"

#include <functional>
#include <string>

/// The outfits that designers have kept, with their pictures.
class LoadOutfitPopup : public Popup<LoadOutfitPopup> {
public:
    Engine::Ref<DebugSettingsList> list;
    Engine::Ref<Engine::SceneObject> noVariationsAvailable;

    /// Tells the name of the one that is chosen.
    void Init(std::function<void(std::string)> onChosen);

    ENGINE_DESCRIBE(LoadOutfitPopup, (Popup), list, noVariationsAvailable)

private:
    Engine::Promise<> ShowAll(std::function<void(std::string)> onChosen);
};
