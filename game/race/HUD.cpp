/*
 * Gives the game one place to show, switch and hide the parts of the overlay. The static methods
 * reach the HUD through Service, make a part on first access, and let ShowOnly switch the others
 * off. A hidden part stays in its reference and is used again next time.
 */
#include "game/race/HUD.h"

#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Settings.h"
#include "game/race/HUDEventLog.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDSpectator.h"
#include "game/race/HUDTools.h"

using namespace Engine;
using ZarvoNet::Qrux::UserData::Settings;

namespace {

// The instance hangs below the HUD's own object. Its reference is kept, so the template is loaded
// only while that reference is empty.
template <class T>
T& FindOrMake(Ref<T>& part, std::string_view path) {
    if (!part) part = Resources::Load<Template>(path)->Instantiate(&Service<HUD>().object()).Find<T>();
    return *part;
}

}  // namespace

HUDGame& HUD::game() {
    return FindOrMake(Service<HUD>().ownGame, "HUD/HUDGame");
}

HUDSpectator& HUD::spectator() {
    return FindOrMake(Service<HUD>().ownSpectator, "HUD/HUDSpectator");
}

HUDEventLog& HUD::eventLog() {
    return FindOrMake(Service<HUD>().ownEventLog, "HUD/HUDEventLog");
}

HUDTools& HUD::tools() {
    return FindOrMake(Service<HUD>().ownTools, "HUD/HUDTools");
}

// Reads the reference directly, since game() would make the part just to ask about it.
bool HUD::isShowingGame() {
    return FindService<HUD>() && Service<HUD>().ownGame && Service<HUD>().ownGame->object().isActiveItself();
}

bool HUD::isShowingSpectator() {
    return FindService<HUD>() && Service<HUD>().ownSpectator &&
           Service<HUD>().ownSpectator->object().isActiveItself();
}

// With null no part matches, so all three are switched off and inputEnabled stays as it was. The
// event log is not in the list and is left alone.
void HUD::ShowOnly(const Component* part) {
    if (part) inputEnabled = true;
    for (Component* each : std::initializer_list<Component*>{ownGame, ownSpectator, ownTools})
        if (each) each->object().SetActive(each == part);
}

void HUD::ShowGame(GameMode& mode) {
    Service<HUD>().ShowOnly(&game());
    // Show comes first, because ApplySettings passes the automatic throttle on to the mode that is
    // shown.
    game().Show(mode);
    game().ApplySettings(UserDataManager::Get<Settings>().data);
    game().OnFrame();  // the next picture shows nothing of the race before
    UpdateTransparency();
}

void HUD::ShowSpectator(GameMode& mode, bool showCameraControls, bool isNetworked) {
    Service<HUD>().ShowOnly(&spectator());
    spectator().Setup(mode, showCameraControls, isNetworked);
}

void HUD::UpdateTransparency() {
    game().SetTransparent(UserDataManager::Get<Settings>().data.transparentHud);
}

void HUD::ShowTools() {
    Service<HUD>().ShowOnly(&tools());
}

void HUD::Hide() {
    if (FindService<HUD>()) Service<HUD>().ShowOnly(nullptr);
}
