#include "game/race/HUD.h"

#include "game/race/HUDEventLog.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDTools.h"

using namespace Engine;

namespace {

template <class T>
T& FindOrMake(Ref<T>& part, std::string_view path) {
    if (!part) part = Resources::Load<Template>(path)->Instantiate(&HUD::instance().object()).Find<T>();
    return *part;
}

}  // namespace

HUDGame& HUD::game() {
    return FindOrMake(instance().ownGame, "HUD/HUDGame");
}

HUDEventLog& HUD::eventLog() {
    return FindOrMake(instance().ownEventLog, "HUD/HUDEventLog");
}

HUDTools& HUD::tools() {
    return FindOrMake(instance().ownTools, "HUD/HUDTools");
}

bool HUD::isShowingGame() {
    return hasInstance() && instance().ownGame && instance().ownGame->object().isActiveItself();
}

void HUD::ShowGame(GameMode& mode) {
    Hide();
    game().object().SetActive(true);
    game().Show(mode);
}

void HUD::ShowTools() {
    Hide();
    tools().object().SetActive(true);
}

void HUD::Hide() {
    if (!hasInstance()) return;
    if (HUDGame* part = instance().ownGame) part->object().SetActive(false);
    if (HUDTools* part = instance().ownTools) part->object().SetActive(false);
}
