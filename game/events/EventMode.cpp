/*
 * Runs a race on one track of an event against a recorded run, from the loading screen to the way
 * back to the menus. StartRace creates the mode, and Load gathers level and opponent and takes a
 * session before the level is built. OnStartRace starts the clock that timeLeft reads; OnRaceFrame
 * shows it and watches for the end of the event. After a finish BookFinish has to come before
 * StoreRun, which reads the yourLatestTime it sets. The exits meet in DoExitToMenu.
 */
#include "game/events/EventMode.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/UserData.h"
#include "game/backend/UserName.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Profile.h"
#include "game/backend/records/Stats.h"
#include "game/events/EventEndRaceMenu.h"
#include "game/events/EventLeaderboardMenu.h"
#include "game/events/EventPrizesMenu.h"
#include "game/events/EventSession.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/Level.h"
#include "game/levels/RunRules.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/LoadingScreen.h"
#include "game/missions/MissionManager.h"
#include "game/play/WayToRace.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDVersus.h"
#include "game/services/AdsManager.h"
#include "game/services/Audio.h"
#include "game/simulation/ReplayDownload.h"

#include <algorithm>

using namespace Engine;
using Utils::TimeUtil::serverTime;
using ZarvoNet::API::Qrux::GetHighscoresByTime;
using ZarvoNet::API::Qrux::GetUser;
using ZarvoNet::Qrux::UserNation;
using ZarvoNet::Qrux::UserData::Profile;
using ZarvoNet::Qrux::UserData::Stats;

ENGINE_TYPE(EventMode)

std::optional<float> EventMode::Opponent::time() const {
    return replay ? std::optional(replay->header.finishTime) : std::nullopt;
}

std::string EventMode::Opponent::name() const {
    if (!replay) return Localisation::Text("Menus/Events/Nobody");
    if (user.isMe()) return Localisation::Text("Menus/Events/YourGhost");
    return NameOf(user);
}

// --- The way in

void EventMode::StartRace(const Entry& entry) {
    // Both lambdas hold a copy of the entry, because the caller's own may be gone by the time they
    // run.
    const auto label = [entry](LoadingScreen& cover) { cover.InitEvent(*entry.raceEvent, *entry.levelMeta); };
    WayToRace::Enter(label, [entry](Component&) {
        auto& mode = Create<EventMode>();
        mode.entry = entry;
        mode.yourHighscoreTime = entry.yourBestTime;
        return mode.Load();
    });
}

Promise<> EventMode::Load() {
    LevelData level;
    try {
        // The search is begun before the level is awaited, so that both can go on at once.
        const auto search = FindOpponent();
        level = co_await LevelManager::LoadLevelData(*this, entry.levelMeta);
        opponent = co_await search;
        // A run that does not fit the rules of this level counts as none, and user and nation go
        // with it. If the player chose that opponent himself, the next check calls the race off;
        // otherwise he races alone.
        if (opponent.replay && !RunRules(level).Fits(*opponent.replay)) opponent = {};
        if (!entry.opponentUserId.empty() && !opponent.replay)
            throw Rejection(ErrorUtil::ForPlayer(Localisation::Text("Menus/Events/NoOpponent")));
        // Comes last in the block, because a failure further up throws before a session is taken:
        // a missing level or opponent costs the player nothing.
        if (!raceEvent().unlimitedSessions) co_await UseSession();
    } catch (...) {
        // The mode's object exists already and would stay behind without a race, so it goes before
        // the failure travels on to WayToRace.
        object().Remove();
        throw;
    }
    NewRaceSession();
    Analytics::EventStartRace(raceEvent(), static_cast<int>(entry.trackIndex));
    co_await LoadLevel(std::move(level));
    StartRoutine(WaitForCover());
}

Promise<> EventMode::UseSession() {
    const auto asking = EventSession::Take(*this, raceEvent(), entry.trackIndex);
    const EventSession::Answer answer = co_await asking;
    // Stored even when the start is refused, so that the menus sharing this event show the
    // sessions the server has just counted.
    entry.raceEvent->userStats = answer.userStats;
    if (!answer.canStartRace)
        throw Rejection(ErrorUtil::ForPlayer(Localisation::Text("Menus/Events/SessionsUsed")));
}

Routine EventMode::WaitForCover() {
    // Keys pressed behind the loading cover must not reach the race the player cannot see yet.
    gameCore.permissions.allowPlayerInput = false;
    co_await Until([] { return !isCovered(); });
    gameCore.permissions.allowPlayerInput = true;
}

// Without the server there is no session either: nobody has to wait for all the rest. A jam needs none.
template <class T>
void EventMode::CheckConnection(const Promise<T>& request) const {
    // Other failures pass, and so does a request that is still pending; the caller then goes on
    // without the answer.
    if (!raceEvent().unlimitedSessions && request.isRejected() &&
        ErrorUtil::IsNoConnection(request.failure()))
        throw Rejection(request.failure());
}

// Tries the chosen player or else the next faster one, then the player's own run, then nobody. A
// chosen player is returned even without a replay, so that Load can refuse the race instead of
// putting somebody else in his place.
Promise<EventMode::Opponent> EventMode::FindOpponent() {
    std::string userId = entry.opponentUserId;
    const bool isChosen = !userId.empty();
    if (!isChosen) {
        // With a best time of 62.5 the server is asked for runs faster than 62.5; without one,
        // maxReplaySeconds is the limit.
        const float limit = entry.yourBestTime.value_or(Utils::RaceTimeUtil::maxReplaySeconds);
        const GetHighscoresByTime::Request request{
            .boardId = entry.boardId(), .fasterThanTimes = std::vector{static_cast<double>(limit)}};
        const std::vector faster{GetHighscoresByTime::SendRequest(*this, request)};
        // Waits without throwing, so that a failed request can be examined below and the search
        // can fall back on the player's own run.
        co_await AllSettled(faster);
        CheckConnection(faster.front());
        if (faster.front().isResolved() && !faster.front().value().scores.empty())
            userId = faster.front().value().scores.front().userId;
    }
    if (!userId.empty()) {
        const auto download = DownloadOpponent(userId);
        const Opponent found = co_await download;
        if (isChosen || found.replay) co_return found;
    }
    // With neither a best time nor a global rank there is no sign of a run of his own, so no
    // download is tried.
    if (!entry.yourBestTime && !entry.ranks.global.hasRank()) co_return Opponent();
    const auto own = DownloadOpponent(User::CreateMe().userId);
    co_return co_await own;
}

// Whatever cannot be had is left out: a race without it is better than none.
Promise<EventMode::Opponent> EventMode::DownloadOpponent(std::string userId) {
    Opponent found;
    const std::vector userIds{userId};
    const GetUser::Request question{userId};
    const auto runs = ZarvoNet::ReplayDownload::Download(*this, entry.boardId(), userIds);
    const auto user = GetUser::SendRequest(*this, question);
    const auto profile = ZarvoNet::UserData<Profile>::Download(*this, userId);
    try {
        // All three requests are out before this first wait. The replay is set last, and at()
        // throws if the run is not there: an Opponent with a replay therefore has its user and
        // nation looked up too.
        const ZarvoNet::ReplayDownload::Replays replays = co_await runs;
        found.user = (co_await user).user;
        found.nation = (co_await profile)->nation();
        found.replay = replays.at(userId);
    } catch (const std::exception& error) {
        Log::Warning("There is no run of " + userId + " on " + entry.boardId() + ": " + error.what());
    }
    // Stands outside the try, so that its Rejection reaches the caller and is not taken for a
    // missing run.
    CheckConnection(user);
    co_return found;
}

void EventMode::AddRacers() {
    AddLocalPlayer(true);
    currentPlayer()->username = Service<ZarvoNet::GlobalSettings>().playerUsername();
    if (!opponent.replay) return;
    // Taken from the level that is now loaded, so this cannot be done while the opponent is
    // downloaded.
    opponent.replay->startLinePosition = gameCore.level->levelData().startLinePosition();
    AddReplay(opponent.replay).username = opponent.name();
}

void EventMode::OnReady() {
    HUDVersus& hud = *HUD::game().versus;
    hud.object().SetActive(true);
    hud.SetChallengeTime(challengeTimeLeft());
    hud.SetOpponent(opponent.name(), nullptr);
    hud.SetOpponentBestTime(opponent.time());
    hud.SetYourBestTime(yourBestTimeThisSession);
}

// --- The race

std::string EventMode::raceId() const {
    // The two are joined without a separator: event 12 and level a7 give 12a7.
    return std::to_string(raceEvent().id) + entry.levelMeta->id;
}

float EventMode::timeLeft() const {
    // Any number above 0 would do here: it keeps hasTimedOut false and restarts possible. The HUD
    // does not get to see it, since challengeTimeLeft gives none in that case.
    return raceEvent().unlimitedSessions ? 1 : static_cast<float>(session.left());
}

void EventMode::NewRaceSession() {
    session = {};
    session.seconds = raceEvent().sessionSeconds;
}

std::optional<float> EventMode::challengeTimeLeft() const {
    return raceEvent().unlimitedSessions ? std::nullopt : std::optional(timeLeft());
}

void EventMode::OnStartRace() {
    // A restart finds time used already and leaves the clock running, so trying again gains no
    // time. NewRaceSession puts it back to the beginning.
    if (session.used() == 0) {
        session.Start();
        EventSession::Finish();
    }
    Analytics::EventRaceStarted(raceId(), false, Analytics::RaceType::event_race);
}

void EventMode::OnRaceFrame() {
    // Behind the finish line the end of the event is not looked at here, so EndEvent does not
    // throw a finished run back to the start.
    if (isExiting || currentPlayer()->hasCrossedFinishLine) return;
    if (HUD::isShowingGame()) {
        HUD::game().versus->SetChallengeTime(challengeTimeLeft());
        HUD::game().SetRestartButtonEnabled(canRestart());
    }
    if (raceEvent().HasEnded(serverTime())) EndEvent();
}

void EventMode::EndEvent() {
    if (gameCore.hasRaceStarted) Restart();
    // Repeated for as long as this is called, which also overrides WaitForCover when it allows
    // input after the cover has gone.
    gameCore.permissions.allowPlayerInput = false;
    // The message is shown once. While another popup is open the test stops before the exchange,
    // so hasToldEnd stays false and the message can follow on a later frame.
    if (Popup<>::current() || std::exchange(hasToldEnd, true)) return;
    Service<EventSystem>().BeginUnasked();
    AlertPopup::Show(AlertPopup::Type::Ok, "Menus/Events/EndedTitle", "Menus/Events/EndedNow")
        .Done(*this, [this] { DoExitToMenu(); });
}

void EventMode::OnRestart(float) {
    ++numberOfRestartsThisSession;
}

// --- The finish

void EventMode::BookFinish() {
    const float time = currentPlayer()->raceTime;
    yourLatestTime = time;
    // The first finish becomes the best at once: 63.0 after none gives 63.0, then 61.5 replaces it
    // and 64.0 does not.
    yourBestTimeThisSession = std::min(time, yourBestTimeThisSession.value_or(time));
    if (raceEvent().isJamEvent()) MissionManager::OnJamSessionCompleted();
    auto& stats = UserDataManager::Get<Stats>();
    ++stats.data.eventRacesFinished;
    stats.Save();
}

Routine EventMode::DelayedFinishRace() {
    co_await Until([this] { return isAtRest(); });
    EndRide();
    endRaceMenu = EventEndRaceMenu::Open();
    endRaceMenu->Init(*this);
}

void EventMode::StoreRun() {
    using namespace ZarvoNet::HighscoreManager;
    // What this device knows decides whether the run counts, and differs by a hair from what the server
    // tells.
    if (const auto known = LoadLocalHighscore(entry.boardId()); known.isResolved())
        yourHighscoreTime = std::min(known.value().highscore.time, yourHighscoreTime.value_or(INFINITY));
    if (!shouldAddHighscore()) return;
    const auto boards = raceEvent().GetAllTrackBoardIds();
    LocalHighscore score{.highscore = {{*yourLatestTime}, boards[entry.trackIndex]},
                         .boardSettings = BoardSettings::AllBoardsRanked};
    // With three tracks, overallSumIds names all three boards, the one just driven included; with
    // a single track both fields stay unset.
    if (boards.size() > 1) {
        score.overallId = raceEvent().GetOverallBoardId();
        score.overallSumIds = boards;
    }
    StoreTime(std::move(score), [mode = Ref(*this)](std::optional<double> bestTime) {
        // The answer may come after the mode is gone, hence the Ref and this test. The menu has
        // its own test because DelayedFinishRace opens it only when the ride is at rest. Without a
        // best time the highscore stays as it was and the menu is told false.
        if (!mode) return;
        if (bestTime) mode->yourHighscoreTime = static_cast<float>(*bestTime);
        if (mode->endRaceMenu) mode->endRaceMenu->OnHighscoreUpdated(bestTime.has_value());
    });
}

// --- The way out

void EventMode::ExitToMenu() {
    // In these cases leaving costs no session time, so there is nothing to ask.
    if (hasTimedOut() || raceEvent().unlimitedSessions || raceEvent().HasEnded(serverTime())) return Leave();
    gameCore.isPaused = true;
    const std::string left = std::to_string(std::max(raceEvent().GetSessions(entry.trackIndex), 0));
    AlertPopup::ShowNonLocalized(AlertPopup::Type::YesNoCancel, Localisation::Text("Menus/Events/LeaveTitle"),
                                 Localisation::Text("Menus/Events/Leave", {{"COUNT", left}}),
                                 Localisation::Text("Menus/Pause/Resume"),
                                 Localisation::Text("Menus/Events/EndSession"))
        .Done(*this, [this](AlertPopup::Button answer) {
            gameCore.isPaused = false;
            // No is the button labelled EndSession here; with the other answers the race goes on.
            if (answer == AlertPopup::Button::No) Leave();
        });
}

void EventMode::Leave() {
    Service<AdsManager>().autoRequest = true;
    // Finally runs after success and failure alike, so an ad that does not come cannot hold the
    // player in the race.
    Service<AdsManager>().LevelCompleted().Finally(*this, [this] { DoExitToMenu(); });
}

void EventMode::DoExitToMenu() {
    // Leave and the popup of EndEvent both lead here, and the second to arrive must not end the
    // session again.
    if (isExiting) return;
    EventSession::Finish();
    Analytics::EventExitToMenu(raceEvent(), static_cast<int>(entry.trackIndex), numberOfRestartsThisSession);
    if (!raceEvent().HasEnded(serverTime())) return PlayMode::ExitToMenu();
    // The entry is copied because the mode may be gone when the exit is done; ShowFinalResults is
    // static for the same reason.
    ExitToNewGameMode().Done([last = entry] { ShowFinalResults(last); });
}

// His place and what it has won; where nothing is won, the places alone.
void EventMode::ShowFinalResults(const Entry& entry) {
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 0.5f});
    const auto uncover = [] { Service<LoadingScreen>().Close(); };
    if (entry.raceEvent->hasPrizes())
        EventPrizesMenu::Open(uncover)->Init(entry.raceEvent);
    else
        EventLeaderboardMenu::Open(uncover)->InitTrack(entry.raceEvent, entry.trackIndex, entry.levelMeta);
}
