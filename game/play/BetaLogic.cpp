/*
 * Shows the popup for locked features and answers whether the player counts as a cheat: from the
 * debug settings in force now, or from a flag in his saved stats, which nothing here clears once
 * it is set.
 */
#include "game/play/BetaLogic.h"

#include "game/backend/Challenge.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/menus/AlertPopup.h"
#include "game/race/GameMode.h"

using ZarvoNet::Qrux::UserData::Stats;

bool BetaLogic::RestrictBeta() {
    AlertPopup::Show(AlertPopup::Type::Ok, "Errors/LockedTitle", "Errors/Locked");
    return true;
}

bool BetaLogic::isCheating() {
    const GameMode::DebugSettings& race = GameMode::debug();
    return race.winRaceTime != 0 || race.earlyFinishLinePosition > 0 ||
           Challenge::isDebuggingChallengeSeconds() || Challenge::isDebuggingTutorialChallengeSeconds() ||
           UserDataManager::Get<Stats>().data.isCheating;
}

void BetaLogic::MarkAsCheating() {
    auto& stats = UserDataManager::Get<Stats>();
    // The flag is already stored, so another save is spared.
    if (stats.data.isCheating) return;
    stats.data.isCheating = true;
    stats.Save();
}
