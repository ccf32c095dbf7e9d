#pragma once

#include "engine/ui/DropDown.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"

/// Lets a moderator add a track to one of the server's packs, or take it out.
class LevelPackPopup : public Popup<LevelPackPopup> {
public:
    Engine::Ref<Engine::DropDown> packDropdown;
    Engine::Ref<Engine::Text> levelId;

    void Init(std::string id);

    void OnClickAdd() { UpdatePack(true); }
    void OnClickRemove() { UpdatePack(false); }

    ENGINE_DESCRIBE(LevelPackPopup, (Popup), packDropdown, levelId, OnClickAdd, OnClickRemove)

private:
    void UpdatePack(bool isAddingTrack);
};
