/*
 * Opens the rider's page over a running race and puts the race back when the page is left.
 * OpenOver pauses and disables the race, then stores a callback in onClose, which OnLeave runs.
 */
#include "game/developer/RiderCustomizeMenu.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/menus/TopBar.h"
#include "game/play/PausePopup.h"
#include "game/race/GameMode.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(RiderCustomizeMenu)

std::string RiderCustomizeMenu::localizedTitle() const {
    return Localisation::Text("Menus/Garage/Rider");
}

void RiderCustomizeMenu::OnLeave() {
    // The callback is taken out before it runs, so leaving a second time finds nothing to call.
    if (const auto tell = std::exchange(onClose, {})) tell();
}

void RiderCustomizeMenu::OpenOver(GameMode& race) {
    if (auto* pause = FindInScenes<PausePopup>()) pause->Close();  // it would lie over the menu
    // The former state is kept, so a race that was paused before stays paused afterwards.
    const bool wasPaused = std::exchange(race.gameCore.isPaused, true);
    race.SetEnabled(false);  // it hears no keys either
    TopBar::SetActive(true);
    OpenImmediate()->onClose = [race = Ref(race), wasPaused] {
        if (!race) return;
        race->SetEnabled(true);
        race->gameCore.isPaused = wasPaused;
        race->UpdateCurrentPlayerEquipment();
    };
}
