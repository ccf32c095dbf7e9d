/*
 * Carries a race from its start to the return to the menus, driven by the moments that OnMoment
 * receives. A finish starts a routine that books the result at the end of the frame, then by
 * default waits until the player is at rest, completes and stores his run and opens the result.
 * Two flags let booking and storing happen once per finish, whether that routine or KeepRun gets
 * there first. A watched replay runs through the same moments, but ends in FinishWatchReplay,
 * which brings back the stashed menu or leaves the race.
 */
#include "game/play/PlayMode.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/ui/EventSystem.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/RunRules.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/MenuTransition.h"
#include "game/menus/TopBar.h"
#include "game/play/PausePopup.h"
#include "game/play/RaceResult.h"
#include "game/race/HUD.h"
#include "game/services/Audio.h"

#include <algorithm>

using namespace Engine;

namespace {

constexpr double longestRollOut = 1.5;  // seconds behind the finish

}  // namespace

void PlayMode::OnCreate() {
    // The top bar stays hidden until the Leave moment shows it again; there may be none.
    if (TopBar::instance()) TopBar::SetActive(false);
}

void PlayMode::OnMoment(RaceNews::Moment moment) {
    using enum RaceNews::Moment;
    switch (moment) {
        case Ready:
            if (hasRaceMusic())
                Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::RaceMusic, {.fadeTime = 0.5f});
            if (isWatchingReplay()) StartRoutine(BeginWatching());
            break;
        case Finish:
            // A finish at 20 s gives 21.5: from then on isAtRest no longer asks whether the player
            // has stopped, only whether a menu is in transition.
            restsFrom = Application::Current().clock.time + longestRollOut;
            if (isWatchingReplay())
                endOfWatching = StartRoutine(EndWatching());
            else if (isOverAtFinish())
                finishRaceRoutine = StartRoutine(FinishRace());
            break;
        case Restart:
            // A routine left over from the last run would otherwise open its result, or end the
            // watching, in the middle of the new one.
            finishRaceRoutine.Stop();
            endOfWatching.Stop();
            if (shownResult) shownResult->object().Remove();
            gameCore.permissions.allowPlayerInput = true;
            break;
        case Leave:
            if (shownResult) shownResult->object().Remove();
            // The popup goes at once, and its OnRemove lets time run again.
            if (pausePopup) pausePopup->canvas->object().RemoveNow();
            if (TopBar::instance()) TopBar::SetActive(true);
            break;
        default:
            break;
    }
}

void PlayMode::OnPauseWanted() {
    if (isWatchingReplay()) return FinishWatchReplay();
    const bool isThrough = currentPlayer() && currentPlayer()->hasCrossedFinishLine;
    const bool isDone = isThrough && !isOverAtFinish();  // there is nothing left to come back to
    // Who looks at another window, or has lost his controller, has not asked to leave.
    const bool isAway = !Screen::hasFocus() || Controllers::hasGone();
    // With Exit as the action, a lost window focus or controller opens the pause instead of
    // leaving. Who is through a finish that does not end the race leaves in either case.
    if (isDone || (pauseExitAction() == PauseExitAction::Exit && !isAway)) return ExitToMenu();
    if (pauseExitAction() == PauseExitAction::None || pausePopup) return;
    if (isThrough) return;  // the result is on its way
    pausePopup = PausePopup::Open();
    pausePopup->Init(*this);
}

// --- The finish

Routine PlayMode::FinishRace() {
    // Both are set before the wait, so that a CompleteRun which comes before the end of this frame
    // still books and stores the run.
    isUnbooked = isRunOpen = true;
    co_await EndOfFrame();  // what he did up to the line counts, and is told in the course of the frame
    Book();
    co_await DelayedFinishRace();
}

void PlayMode::Book() {
    // The exchange clears the flag before BookFinish runs, so a second call does nothing.
    if (std::exchange(isUnbooked, false)) BookFinish();
}

void PlayMode::CompleteRun() {
    Book();
    // False before a finish and after the first completion: then neither the recording is
    // finalized nor StoreRun called again.
    if (!std::exchange(isRunOpen, false)) return;
    if (auto& recording = currentPlayer()->recording)
        recording->FinalizeReplay(currentPlayer()->raceTime, true);
    StoreRun();
}

void PlayMode::EndRide() {
    CompleteRun();
    HUD::Hide();
    gameCore.permissions.allowPlayerInput = false;
    Service<EventSystem>().BeginUnasked();
}

Promise<> PlayMode::StoreTime(ZarvoNet::HighscoreManager::LocalHighscore score,
                              ZarvoNet::HighscoreManager::Listener listener) const {
    // The test against the rules of this level is handed over before the new score is added. The
    // player must have a recording, since it is dereferenced below.
    ZarvoNet::HighscoreManager::KeepPossible(score.highscore.levelId, [this](const Replay& run) {
        return RunRules(gameCore.level->levelData()).Fits(run);
    });
    return AddHighscore(std::move(score), &*currentPlayer()->recording, std::move(listener));
}

Routine PlayMode::DelayedFinishRace() {
    co_await Until([this] { return isAtRest(); });
    EndRide();
    shownResult = RaceResult::Open(*this);
}

bool PlayMode::isAtRest() const {
    const bool isStill = currentPlayer()->hasStopped() || Application::Current().clock.time >= restsFrom;
    return isStill && !MenuTransition::isTransitioning();
}

bool PlayMode::isCovered() {
    return FindService<LoadingScreen>() && Service<LoadingScreen>().object().isActive();
}

// The level takes the medal that the time is worth against its first three runs.
void PlayMode::TakeMedal() const {
    using ZarvoNet::API::Qrux::LevelProgress;
    const LevelData& level = gameCore.level->levelData();
    if (!level.meta) return;
    int medal = static_cast<int>(LevelProgress::Gold);
    // Each of these runs that was quicker costs one step: 31 s against 29, 30 and 32 ends two
    // below Gold. An equal time costs nothing, and the max below keeps a better medal from before.
    for (size_t i = 0; i < std::min<size_t>(level.replays.size(), 3); ++i)
        medal -= currentPlayer()->raceTime > level.replays[i]->header.finishTime;
    level.meta->progress = std::max(level.meta->progress, static_cast<LevelProgress>(medal));
}

UserTrackResult PlayMode::results() const {
    using Type = UserTrackResult::PlayerType;
    const Player& own = *currentPlayer();
    UserTrackResult result{{{Type::Player, own.raceTime, own.username, own.equipment()}}};
    for (const Player* player : ranking())
        if (player->replay)
            result.players.push_back(
                {Type::Replay, player->replay->header.finishTime, player->username, player->equipment()});
    return result;
}

// --- Watching a run

void PlayMode::WatchReplay(std::shared_ptr<Replay> run) {
    Menu<>::Stash();
    currentPlayer()->PlayReplay(std::move(run));
    // EndRide took this permission away after the finish.
    gameCore.permissions.allowPlayerInput = true;
    Restart();
}

// There is nobody at the gate whose throttle drops it.
Routine PlayMode::BeginWatching() {
    // The gate must not drop while a loading screen still hides the race.
    co_await Until([] { return !isCovered(); });
    gameCore.StartRace();
}

Routine PlayMode::EndWatching() {
    co_await Seconds(defaultWaitUntilFinishRace);
    // The viewer may have ended it himself during the wait.
    if (!isWatchingReplay()) co_return;
    Service<EventSystem>().BeginUnasked();
    FinishWatchReplay();
}

// The race stands still behind the menu. The player's own one was over before he began to watch.
void PlayMode::FinishWatchReplay() {
    if (!isWatchingReplay()) return;
    if (!currentPlayer()->isPlayersOwn()) return ExitToMenu();  // he came to look on alone
    currentPlayer()->PlayReplay(nullptr);
    // He counts as through the finish again, so OnPauseWanted opens no pause over the menu.
    currentPlayer()->hasCrossedFinishLine = true;
    gameCore.permissions.allowPlayerInput = false;
    gameCore.isPaused = true;
    HUD::Hide();
    Menu<>::Unstash();
}

// --- The way out

void PlayMode::ExitToMenu() {
    // The pause, the result and the end of watching can all lead here; a second call must not open
    // another loading screen.
    if (std::exchange(isExiting, true)) return;
    if (!Menu<>::current()) {
        Unload();
        return Application::Current().Quit();
    }
    LoadingScreen::Open().InitStandard().onFadeInComplete = [mode = Ref(*this)] {
        if (mode) mode->Unload();
        Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 0.5f});
        Menu<>::Unstash([] { Service<LoadingScreen>().Close(); });
    };
}

Promise<> PlayMode::ExitToNewGameMode() {
    // Makes a later ExitToMenu do nothing.
    isExiting = true;
    const Deferred<> left;
    LoadingScreen::Open().InitStandard().onFadeInComplete = [mode = Ref(*this), left] {
        if (mode) mode->object().RemoveNow();
        Menu<>::Unstash([left] { left.Resolve(); });
    };
    return left.promise();
}

void PlayMode::Unload() {
    // A menu open over the race is closed and the race stays. With no menu, with the stash, or
    // with a menu that ends the race, the mode itself is unloaded.
    Menu<>* menu = Menu<>::current();
    if (menu && !menu->isMenuStash() && !menu->endsRace())
        menu->Close();
    else
        GameMode::Unload();
}
