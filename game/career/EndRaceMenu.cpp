/*
 * Runs the menu after a career race as a list of pages, of which one is active at a time.
 * InitCareer must come first: it keeps the mode, fills the pages and puts them in order, and the
 * menu counts as loaded only when the podium is ready. ShowPage then makes each change of page and
 * sends the news of it. The ways on lead back into the mode, to the next track or out to the menu,
 * the last two after the call to the ads manager has finished.
 */
#include "game/career/EndRaceMenu.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/career/CareerRaces.h"
#include "game/economy/CareerManager.h"
#include "game/economy/records/Career.h"
#include "game/foundation/News.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"

#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;

ENGINE_TYPE(EndRaceMenu)

void EndRaceMenu::InitCareer(CareerMode& mode, const CareerMode::Outcome& outcome) {
    const auto& [results, placement, payment, challenges] = outcome;
    careerMode = mode;
    Service<AdsManager>().autoRequest = true;
    // Progress is indexed from 0 while the mode counts tracks from 1, so track 3 is read at 2. No
    // progress at all counts as not won.
    const auto* progress = UserDataManager::Get<Career>().data.GetTrackProgress(mode.currentPlayingZoneNumber,
                                                                                mode.zoneTrackNumber - 1);
    isTrackWon = progress && progress->won;
    lockedNote->SetActive(!isTrackWon);
    if (mode.isBoss) lockedText->SetTerm("Menus/Career/BeatBoss");
    lockedText->SetParameter("TRACK", std::to_string(mode.zoneTrackNumber));
    // hasNextTrack reads careerMode, so this has to follow its assignment above.
    if (!hasNextTrack()) continueLabel->SetTerm(mode.menuTerm());
    ShowWaysOn();
    hasWon = Career::DidWinByPlacement(placement, mode.isBoss);
    Analytics::UpdateAllUserProperties();
    rewardPage->Initialize(payment);
    resultPage->Initialize(mode, results, placement, payment, challenges);
    // The order here is the order of showing. The rewards page is initialised before it is asked
    // whether it has anything to show, and without rewards the menu has just two pages.
    pages.emplace_back(podiumPage->object());
    if (rewardPage->hasRewards()) pages.emplace_back(rewardPage->object());
    pages.emplace_back(resultPage->object());
    podiumPage->Initialize(mode, placement, results).Finally(*this, [this] {
        Service<Audio>().MusicFadeToVolume(musicVolume, 3);
        hasLoaded = true;
        TellPage();
    });
}

void EndRaceMenu::TellPage() {
    News<EndRacePageNews>()({*this, *pages[currentPage], hasWon});
}

void EndRaceMenu::ShowOnlyWayOn(const SceneObject& button) {
    for (SceneObject* way : otherWays) way->SetActive(false);
    for (SceneObject* way : {&*continueButton, &*menuButton}) way->SetActive(way == &button);
}

void EndRaceMenu::ShowWaysOn() const {
    for (SceneObject* way : otherWays) way->SetActive(true);
    continueButton->SetActive(isTrackWon);
    restartHint->isFirst = !isTrackWon;
    menuButton->SetActive(!isTrackWon || hasNextTrack());  // else both would lead to the same place
    constexpr float besideRestart = 312, besideMenu = 532;
    watchButton->SetPosition(
        {menuButton->isActiveItself() ? besideMenu : besideRestart, watchButton->position().y});
}

bool EndRaceMenu::hasNextTrack() const {
    // The track before the boss has no next one. If the boss were track 6, track 4 would lead on
    // to 5, but from 5 the test is 6 < 6 and fails.
    return careerMode->zoneTrackNumber + 1 < CareerManager::bossTrackNumber;
}

void EndRaceMenu::OnClickContinue() {
    // With three pages and skipsRewards set, the podium at 0 leads to 2. Otherwise it goes one
    // page on.
    ShowPage(currentPage == 0 && skipsRewards ? pages.size() - 1 : currentPage + 1);
}

void EndRaceMenu::OnClose() {
    Service<Audio>().MusicFadeToVolume(1, 0.5f);
}

void EndRaceMenu::ShowPage(size_t page) {
    // This also stops a step back from page 0: the unsigned number wraps round to a huge one and
    // is refused, as is a step past the last page.
    if (page >= pages.size()) return;
    pages[currentPage]->SetActive(false);
    currentPage = page;
    pages[page]->SetActive(true);
    pages[page]->Find<Animator>()->Play("Open");
    // The flag is touched only on the rewards page, so the count runs at the first visit and not
    // again when the player comes back.
    if (pages[page] == &rewardPage->object() && !std::exchange(hasShownRewards, true)) rewardPage->Show();
    TellPage();
}

void EndRaceMenu::OnClickClose() {
    if (currentPage == 1) ShowPage(0);
}

// --- Ways on

void EndRaceMenu::OnClickRestartButton() {
    Service<AdsManager>().autoRequest = false;
    careerMode->UpdateCurrentPlayerEquipment().Finally(*this, [this] {
        // A copy of the reference, so that the restart doesn't read a member after the menu has
        // closed.
        const Ref<CareerMode> mode = careerMode;
        CloseImmediate();
        if (mode) mode->Restart();
    });
}

void EndRaceMenu::OnClickWatchButton() {
    careerMode->WatchReplay(std::make_shared<Replay>(*careerMode->currentPlayer()->recording));
}

void EndRaceMenu::OnClickMenuButton() {
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] {
        if (careerMode) careerMode->ExitToMenu();
    });
}

void EndRaceMenu::OnClickNextTrackButton() {
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] {
        if (!careerMode) return;
        if (!hasNextTrack()) return careerMode->ExitToMenu();
        const int next = careerMode->zoneTrackNumber + 1;
        // The callback holds the mode itself and not this menu, and tests it again before removing
        // its object.
        CareerManager::StartRace(careerMode->currentPlayingZoneNumber, next, [mode = careerMode] {
            if (mode) mode->object().RemoveNow();
        });
    });
}
