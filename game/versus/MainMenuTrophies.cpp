/*
 * Shows the signed-in player's trophies twice over: first from the local record, then from the
 * server's answer. Both go through SetTrophyCount, which also writes them to the record. OnFrame
 * calls Show again whenever the login state changes.
 */
#include "game/versus/MainMenuTrophies.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Versus.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/records/Versus.h"
#include "game/versus/VersusLeaderboardMenu.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::UserData::Versus;

ENGINE_TYPE(MainMenuTrophies)

void MainMenuTrophies::Show() {
    const bool isLoggedIn = Service<GlobalSettings>().isLoggedIn();
    trophyNode->SetActive(isLoggedIn);
    if (!isLoggedIn) return;
    const Versus& known = UserDataManager::Get<Versus>().data;
    // A tier of 0 is raised to 1 before the ranking is looked up.
    SetTrophyCount({.trophies = known.trophies, .tier = std::max(known.tier, 1)});
    DownloadTrophyCount();
}

// He may sign in while the menu is open.
void MainMenuTrophies::OnFrame() {
    // The node's own active flag serves as the memory of the last login state, so signing out
    // hides it as well.
    if (Service<GlobalSettings>().isLoggedIn() != trophyNode->isActiveItself()) Show();
}

void MainMenuTrophies::DownloadTrophyCount() {
    // Only success is handled: if the request fails, the count from the record stays on the label.
    ZarvoNet::API::Qrux::Versus::GetTrophies::SendRequest(*this).Done(*this, [this](const auto& answer) {
        SetTrophyCount(answer.trophyCount);
        UserDataManager::Get<Versus>().Save();
    });
}

void MainMenuTrophies::SetTrophyCount(const TrophyCount& count) {
    Versus& versus = UserDataManager::Get<Versus>().data;
    // Changes the record in memory only; saving is left to the caller.
    versus.trophies = count.trophies;
    versus.tier = count.tier;
    trophyLabel->text = "<color=#F8D154>" + std::to_string(count.trophies) + "</color>\n" +
                        Localisation::Text(VersusRanking::GetRanking(count.tier).localizationKey);
}

void MainMenuTrophies::OnClickLeaderboardButton() {
    VersusLeaderboardMenu::Open()->Init();
}
