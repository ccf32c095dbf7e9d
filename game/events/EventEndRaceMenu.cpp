/*
 * Shows the result of a run in an event and offers the next one. Init fills the menu from the
 * EventMode, which stays the shared source for times and ranks. After a new best time the menu
 * waits for OnHighscoreUpdated, asks the server for the new ranks and corrects what it shows.
 * OnFrame switches between the restart and the new race button as the session time runs out.
 */
#include "game/events/EventEndRaceMenu.h"

#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/BoardId.h"
#include "game/backend/CountryFlag.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Profile.h"
#include "game/events/EventSession.h"
#include "game/foundation/News.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/services/AdsManager.h"
#include "game/services/Audio.h"

using namespace Engine;
using Utils::RaceTimeUtil::IsNewTimeValidAndBetter;
using ZarvoNet::API::Qrux::GetLeaderboardRank;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(EventEndRaceMenu)

namespace {

std::string Write(const BoardRank& rank) {
    if (!rank.hasRank()) return "-";
    return Localisation::Text("Menus/Events/Rank", {{"RANK", std::to_string(rank.rank)},
                                                    {"COUNT", std::to_string(rank.totalPlayers)}});
}

}  // namespace

void EventEndRaceMenu::Init(EventMode& mode) {
    eventMode = mode;
    // Kept apart, because the time in the mode may change while the menu is open; ShowNewRanks
    // reads it there again.
    highscoreOnEnter = mode.yourHighscoreTime;
    trackNameLabel->text = mode.entry.levelMeta->name;
    raceButton->Init(mode.entry.raceEvent, mode.entry.trackIndex);
    const bool isJam = mode.raceEvent().isJamEvent();
    eventTimeNode->SetActive(!isJam);
    endSessionButton->SetActive(!isJam);
    menuButton->SetActive(isJam);
    for (ZarvoNet::CountryFlag* flag : yourNationalIcons)
        flag->SetNation(UserDataManager::Get<Profile>().data.nationKey);

    // Has to be known before ShowBestTime and ShowRacers, whose titles depend on it.
    isWaitingForRanks =
        mode.shouldAddHighscore() && IsNewTimeValidAndBetter(highscoreOnEnter, mode.yourLatestTime);
    newRankNode->SetActive(isWaitingForRanks);
    newGlobalRankLabel->text = newNationalRankLabel->text = "...";
    // While the new ranks are awaited, the time from before the run is titled as the old best.
    ShowBestTime(highscoreOnEnter, isWaitingForRanks);
    bestGlobalRankLabel->text = Write(mode.entry.ranks.global);
    bestNationalRankLabel->text = Write(mode.entry.ranks.national);
    ShowRacers();
    // The finish is reported here only when no ranks are awaited; otherwise ShowNewRanks does it.
    // ShowRacers has to run before, as it sets didWin.
    if (!isWaitingForRanks) TellFinish(false);
}

// --- The result

void EventEndRaceMenu::ShowRacers() {
    const auto latest = eventMode->yourLatestTime, theirs = eventMode->opponent.time();
    const auto best = eventMode->yourBestTimeThisSession;
    // The panels compare this run, the result compares the best of the session. Against 30.0, a
    // run of 31.0 after one of 29.5 shows the opponent leading but still counts as a win.
    const bool isLeading = !theirs || latest < theirs;
    didWin = !theirs || best < theirs;
    // The times are dereferenced only after a missing opponent time has been ruled out.
    resultLabel->text = Localisation::Text(!theirs            ? "Menus/Events/Finished"
                                           : didWin           ? "Menus/Events/Win"
                                           : *best == *theirs ? "Menus/Events/Draw"
                                                              : "Menus/EndRace/Place2");

    yourPanel->avatar->LoadAvatar();
    yourPanel->nameLabel->text = Service<ZarvoNet::GlobalSettings>().playerUsername();
    // The time to compare with is the opponent's, or without one the player's own best from before
    // this run.
    yourPanel->SetTime(
        Localisation::Text(isWaitingForRanks ? "Menus/Events/NewBestTime" : "Menus/Events/YourTime"), latest,
        theirs ? theirs : highscoreOnEnter);
    yourPanel->SetLeading(isLeading);
    opponentPanel->object().SetActive(theirs.has_value());
    versusNode->SetActive(theirs.has_value());
    // What follows fills the opponent's panel, which is hidden without a time.
    if (!theirs) return;
    // The opponent can be the player himself.
    opponentPanel->avatar->isOpponent = !eventMode->opponent.user.isMe();
    opponentPanel->avatar->LoadAvatar(eventMode->opponent.user.userId);
    opponentPanel->nameLabel->text = eventMode->opponent.name();
    opponentPanel->SetTime(Localisation::Text("Menus/Events/OpponentTime"), theirs, std::nullopt);
    opponentPanel->SetLeading(!isLeading);
    opponentNationalIcon->SetNation(eventMode->opponent.nation ? eventMode->opponent.nation->id : "");
}

void EventEndRaceMenu::ShowBestTime(std::optional<float> best, bool isOld) {
    using namespace Utils::RaceTimeUtil;
    bestTimeNode->SetActive(best.has_value());
    yourBestTimeTitle->text =
        Localisation::Text(isOld ? "Menus/Events/OldBestTime" : "Menus/Events/YourBestTime");
    yourBestTimeLabel->text = FormatTime(best, defaultInvalidScoreText, defaultTimeFormat);
}

void EventEndRaceMenu::OnHighscoreUpdated(bool isTaken) {
    // Calls are ignored when the run was no new best or its time has already been taken.
    if (!isWaitingForRanks || !eventMode) return;
    const auto showNone = [this] { newGlobalRankLabel->text = newNationalRankLabel->text = "-"; };
    // The menu goes on waiting, so a later call with true still gets the ranks.
    if (!isTaken) return showNone();
    isWaitingForRanks = false;
    const auto boards = ZarvoNet::Qrux::BoardId::GetAllBoardIds(eventMode->entry.boardId());
    GetLeaderboardRank::SendRequest(*this, {.boardIds = boards})
        .Done(*this,
              [this](const GetLeaderboardRank::Response& answer) {
                  // The answer comes later, when the mode may be gone.
                  if (eventMode) ShowNewRanks(EventRanks::Read(answer.ranks));
              })
        .Fail(*this, [showNone](const Failure& failure) {
            Log::Warning("The new ranks are unknown: " + ErrorUtil::GetDetailedMessage(failure));
            showNone();
        });
    // Sent as soon as the time is taken, without waiting for the ranks.
    News<EventTimeNews>()({});
}

void EventEndRaceMenu::ShowNewRanks(const EventRanks& ranks) {
    // A better time from another device may have been there already. The server measures runs by their
    // frames, which differs by less than one can see.
    constexpr float visible = 0.001f;  // seconds
    // Lower is better. For a run of 30.000 a stored best of 29.9996 still counts as this run,
    // while 29.5 is an older and better one. Then the ranks go to the labels of the best time
    // instead.
    const bool isBest = eventMode->yourHighscoreTime.value_or(0) > *eventMode->yourLatestTime - visible;
    if (!isBest) ShowBestTime(eventMode->yourHighscoreTime, false);
    newRankNode->SetActive(isBest);
    (isBest ? newGlobalRankLabel : bestGlobalRankLabel)->text = Write(ranks.global);
    (isBest ? newNationalRankLabel : bestNationalRankLabel)->text = Write(ranks.national);
    // Stored before TellFinish, which reads the ranks from the entry. Init shows them from there
    // after a further run.
    eventMode->entry.ranks = ranks;
    TellFinish(isBest);
}

void EventEndRaceMenu::TellFinish(bool didImprove) const {
    Analytics::EventFinishRace(eventMode->raceEvent(), eventMode->entry.levelMeta->id, didWin, didImprove,
                               eventMode->entry.ranks.forAnalytics());
}

// --- While it is open

void EventEndRaceMenu::OnCreate() {
    Menu::OnCreate();
    Animate(*this).Unscaled().Scale(*versusNode, {0.9f, 1}, 1, Ease::SineInOut).Swing();
}

void EventEndRaceMenu::OnEnter() {
    Service<AdsManager>().autoRequest = true;
    Service<Audio>().MusicFadeToVolume(0.5f, 0.5f);
}

void EventEndRaceMenu::OnClose() {
    Service<Audio>().MusicFadeToVolume(1, 0.5f);
}

void EventEndRaceMenu::OnFrame() {
    // There is nothing to show before Init.
    if (!eventMode) return;
    const bool isOver = eventMode->hasTimedOut();
    clockGreen->SetActive(!isOver);
    clockRed->SetActive(isOver);
    Utils::RaceTimeUtil::FormatShortTimeFast(eventMode->timeLeft(), eventTimeLabel->text);
    // Happens once, in the frame in which the time runs out, because the next line hides the
    // button. The two must keep this order.
    if (isOver && restartButton->isActiveItself()) Service<EventSystem>().BeginUnasked();
    restartButton->SetActive(!isOver);
    raceButton->object().SetActive(isOver && !loadingNewRace->isActiveItself());
}

// --- Ways on

void EventEndRaceMenu::OnClickRestartButton() {
    // The back key ends up here too, even when the button is hidden.
    if (eventMode && !eventMode->hasTimedOut()) Restart();
}

void EventEndRaceMenu::OnClickEndSession() {
    if (eventMode) eventMode->ExitToMenu();
}

// Takes a new session from the server and restarts only if the answer allows it. The menu stays
// open in the other cases, and a failure opens a popup.
void EventEndRaceMenu::OnClickNewRace() {
    SetBusy(true);
    const auto& entry = eventMode->entry;
    EventSession::Take(*this, *entry.raceEvent, entry.trackIndex)
        .Finally(*this, [this] { SetBusy(false); })
        .Done(*this,
              [this](const EventSession::Answer& answer) {
                  if (!eventMode) return;
                  // Stored even when no race can start, so that the event has the latest numbers.
                  eventMode->entry.raceEvent->userStats = answer.userStats;
                  if (!answer.canStartRace) return;
                  // The new session has to begin before the restart, since the old one has run
                  // out.
                  eventMode->NewRaceSession();
                  Restart();
              })
        .Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
}

void EventEndRaceMenu::SetBusy(bool isBusy) {
    // OnFrame reads this node as well and keeps the race button hidden while it shows.
    loadingNewRace->SetActive(isBusy);
    endSessionButton->SetActive(!isBusy);
}

void EventEndRaceMenu::Restart() {
    Service<AdsManager>().autoRequest = false;
    // A copy, so that nothing after CloseImmediate reads a member of the closed menu.
    const Ref<EventMode> mode = eventMode;
    CloseImmediate();
    if (mode) mode->Restart();
}
