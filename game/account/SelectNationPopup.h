#pragma once

#include "engine/ui/DropDown.h"
#include "game/backend/UserNation.h"
#include "game/menus/Popup.h"

#include <functional>
#include <vector>

/// Where the player says for which nation and region he rides.
class SelectNationPopup : public Popup<SelectNationPopup> {
public:
    Engine::Ref<Engine::SceneObject> loadingScreen, selectScreen;  ///< one of them shows
    Engine::Ref<Engine::DropDown> nationDropdown, regionDropdown;
    std::function<void()> onContinue;  ///< when he has chosen

    void OnCreate() override;
    void OnChangeNation();
    void OnChangeRegion(int index);
    void OnClickContinue();

    ENGINE_DESCRIBE(SelectNationPopup, (Popup), loadingScreen, selectScreen, nationDropdown, regionDropdown,
                    OnChangeNation, OnChangeRegion, OnClickContinue)

private:
    const ZarvoNet::Qrux::UserNation& nation() const;
    void Select(const ZarvoNet::Qrux::UserNation& chosen, int regionIndex);

    std::vector<const ZarvoNet::Qrux::UserNation*> nations;  ///< by their names in the player's language
};
