/*
 * Runs a versus race from loading to its result, around a match object that holds both challenges
 * and the clock. LoadGame puts the riders at the gate with the throttle shut; one of the four ways
 * to start then leads to Begin, which sets off the countdown and PlayMatch side by side.
 * OnRaceFrame reads the match and ends runs that are out of time, the player's runs reach the
 * match through TakeRun, and EndRun opens the menu between runs. PlayMatch waits for that menu
 * before it books the match and shows the result in it.
 */
#include "game/versus/VersusMode.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/economy/VersusBotNames.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/foundation/RandomExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/levels/RunRules.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/MenuTransition.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDVersus.h"
#include "game/services/AdsManager.h"
#include "game/services/Analytics.h"
#include "game/services/AvatarManager.h"
#include "game/versus/VersusDeleter.h"
#include "game/versus/VersusEndRaceMenu.h"

#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Career;
using ZarvoNet::Qrux::UserData::Stats;
using ZarvoNet::Qrux::UserData::Versus;

ENGINE_TYPE(VersusMode)

namespace {

// This refers to the stored record itself: a change takes effect at once for all who read it, but
// it still needs Save().
Versus& record() {
    return UserDataManager::Get<Versus>().data;
}

const Stats& stats() {
    return UserDataManager::Get<Stats>().data;
}

}  // namespace

std::string VersusMode::Opponent::GetRandomName() {
    const auto& names = VersusBotNames::names();
    return std::string(
        names[static_cast<size_t>(Application::Current().random.Int(0, static_cast<int>(names.size())))]);
}

// --- The way in

Promise<Ref<VersusMode>> VersusMode::LoadGame(LevelManager::Meta levelMeta, bool isOnboardingRace,
                                              Opponent opponent) {
    // Both fields must be set before LoadLevel, because AddRacers reads them while the level
    // loads: the one for the check of the replays, the other for the name of the ghost.
    auto& mode = Create<VersusMode>();
    mode.isOnboardingRace = isOnboardingRace;
    mode.opponent = std::move(opponent);
    return mode.LoadLevel(levelMeta->id).Then(mode, [&mode] {
        // The ghost stays hidden until ShowOpponent has a run for it, and the throttle stays shut
        // until CountDown opens it.
        mode.ghost->SetShown(false);
        mode.gameCore.permissions.allowPlayerToThrottle = false;
        HUD::game().ShowMidScreenText(Localisation::Text("Race/Versus/Preparing"), 6, 1);
        return Ref(mode);
    });
}

// The opponent is not seen before there is a run of his.
void VersusMode::AddRacers() {
    const LevelData& level = gameCore.level->levelData();
    if (isOnboardingRace && level.replays.size() < 2)
        throw Rejection("Onboarding versus tracks must have at least 2 replays.");
    // The ghost needs a replay from the start, so it gets one with a single frame at time 0, taken
    // from the player's own place at the gate. ShowOpponent puts a real run in its place later.
    const Player& own = AddLocalPlayer(true);
    const auto nothing = std::make_shared<Replay>(level.startLinePosition());
    nothing->Record(own.snapshot, 0);
    ghost = AddReplay(nothing);
    ghost->username = opponent.username;
}

void VersusMode::Remember(Versus::Match match, const Opponent& opponent, std::string levelId) {
    match.opponentUserId = opponent.userId;
    match.opponentUsername = opponent.username;
    match.levelId = std::move(levelId);
    record().timerStartedDate = Utils::TimeUtil::serverTime();
    Versus::SetChallenge(std::move(match));
}

void VersusMode::StartRace(const Challenge& challenge, const Challenge& opponentChallenge) {
    // The match is written to the record first and then built from it, so a new match takes the
    // same road as a resumed one. Begin must therefore come after Remember.
    Remember({.challenge = challenge, .opponentChallenge = opponentChallenge}, opponent, challenge.levelId);
    Begin(VersusMatch::FromRecord(object()));
}

void VersusMode::StartBotRace(const Challenge& challenge, const BotChallenge& botChallenge) {
    Remember({.challenge = challenge, .opponentChallenge = Challenge(), .botChallenge = botChallenge},
             opponent, botChallenge.levelId);
    Begin(VersusMatch::FromRecord(object()));
}

void VersusMode::StartTutorialRace() {
    // A lesson is put together here and not read from the record. Its opponent rides the replays
    // that belong to the level, which is why AddRacers asks for at least 2 of them. Remember still
    // notes it, as for the other matches.
    auto& lesson = object().Add<LessonMatch>();
    lesson.challenge = {.challengeSeconds = Challenge::defaultTutorialChallengeSeconds(), .isTutorial = true};
    lesson.opponentChallenge = lesson.challenge;
    lesson.clock.seconds = lesson.challenge.challengeSeconds;
    lesson.runs = gameCore.level->levelData().replays;
    Remember({.challenge = lesson.challenge, .opponentChallenge = lesson.opponentChallenge}, opponent,
             gameCore.level->levelData().meta->id);
    Begin(lesson);
}

void VersusMode::ResumeCurrentChallenge() {
    VersusMatch& resumed = VersusMatch::FromRecord(object());
    // This must be set before Begin, which would otherwise start the clock anew and give him the
    // whole time again. The best time is shown here because OnReady has left that place empty.
    resumed.isResumed = true;
    HUD::game().versus->SetYourBestTime(resumed.challenge.finishTime);
    Begin(resumed);
}

// --- The match

void VersusMode::StartClock() const {
    using namespace Utils::TimeUtil;
    // Against a player the clock starts at the latest when longestLoading has passed since the
    // challenge was made, since the other one is waiting. Who comes 5 seconds after that moment
    // starts with 5 seconds used; who comes before it starts with 0. In the other kinds of match
    // it is 0 in any case. The start is saved, so that a resumed match can go on from it.
    const DateTime now = serverTime();
    const DateTime latest = ServerMillisToDateTime(match->challenge.creationDate) +
                            TimeSpan::Seconds(VersusMatch::longestLoading);
    const bool isAwaited = dynamic_cast<const PlayerMatch*>(match.get());
    record().timerStartedDate = isAwaited ? std::min(now, latest) : now;
    match->clock.Start((now - record().timerStartedDate).totalSeconds());
    UserDataManager::Get<Versus>().Save();
}

void VersusMode::Begin(VersusMatch& begun) {
    match = begun;
    match->startLinePosition = gameCore.level->levelData().startLinePosition();
    record().ridingDevice = RandomExt::DeviceIdentifier();
    // A resumed match keeps its old start; only the riding device has to be saved. The match must
    // be set before this, because StartClock works on it.
    match->isResumed ? UserDataManager::Get<Versus>().Save() : StartClock();
    VersusDeleter::Abort();
    Service<AdsManager>().autoRequest = false;
    // Nobody waits for this promise. PlayMatch deals with a failed match itself and shows the
    // error to the player.
    PlayMatch();
    StartRoutine(CountDown());
}

// The time that it took to come here is a gift, if it was short.
bool VersusMode::isTimeGiven() const {
    // The countdown takes 3 seconds, so a clock that began at 0 has used about 3 when it ends,
    // which is below 4, and it is started again. Who came 5 seconds late has used about 8 and gets
    // nothing back. In the first match the time is given however long it took.
    constexpr double longestGift = 4;  // seconds
    return !hasCountedDown && !match->isResumed && (match->clock.used() < longestGift || isOnboardingRace);
}

// What is said stands where his name hangs, and he knows that by then.
Routine VersusMode::CountDown() {
    constexpr float goTime = 0.4f;  // seconds
    HUDGame& hud = HUD::game();
    currentPlayer()->graphics->nickCanvas->Hide(0);
    hud.versus->ShowOpponent(true);
    if (match->isResumed) {
        hud.ShowMidScreenText(Localisation::Text("Race/Versus/GetReady"), 1, 1);
        co_await Seconds(1);
    } else {
        hud.ShowMidScreenText("3", 1, 1);
        co_await Seconds(1);
        hud.ShowMidScreenText("2", 1, 1.5f);
        co_await Seconds(1);
        hud.ShowMidScreenText("1", 0.8f, 2);
        co_await Seconds(1);
        // This has to happen before hasCountedDown is set, for isTimeGiven is false from then on.
        // Against a player the limit in StartClock still holds: who began 1 second before it has 2
        // seconds used after the countdown.
        if (isTimeGiven()) StartClock();
    }
    hud.ShowMidScreenText(Localisation::Text("Race/Versus/Go"), goTime, 3.5f);
    hud.versus->ShowOpponent(false);
    hasCountedDown = gameCore.permissions.allowPlayerToThrottle = true;
    co_await Seconds(goTime);
    currentPlayer()->graphics->nickCanvas->Show();
}

Promise<> VersusMode::PlayMatch() {
    const auto played = match->Play();
    const std::vector both{played};
    // This goes on whether the match was decided or has failed; which of the two it was is asked
    // below. The result then waits until the menu is open and at rest, so it does not break into a
    // run.
    co_await AllSettled(both);
    co_await Until([this] {
        return endRaceMenu && Menu<>::current() == endRaceMenu.get() && !MenuTransition::isTransitioning();
    });
    if (played.isResolved()) {
        const VersusOutcome outcome = VersusOutcome::Book(*match);
        Analytics::VersusFinishRace(outcome.report);
        endRaceMenu->ShowResult(outcome);
    } else {
        // Without a result there is nothing to book, but the match must still leave the record, or
        // the player would be led back to it. The menu gets an empty outcome, and the popup tells
        // the reason.
        VersusOutcome::Drop(*match);
        endRaceMenu->ShowResult({});
        GenericErrorPopup::Open()->Init(played.failure());
    }
}

// The strings are compared byte by byte, so both devices come to the same text: "b7" and "a3" give
// "a3_b7" whichever comes first.
std::string VersusMode::MergeStringsInOrder(const std::string& a, const std::string& b) {
    return a < b ? a + "_" + b : b + "_" + a;
}

std::string VersusMode::raceId() const {
    if (!match) return "UNKNOWN_UNKNOWN";
    const auto* botMatch = dynamic_cast<const BotMatch*>(match.get());
    const std::string mine = match->challenge.id.empty() ? "UNKNOWN" : match->challenge.id;
    // A bot has no challenge with an id, so its own number stands in. A bot 12 against the
    // challenge "k9" gives "12_k9". When the other side has no id, the whole name is unknown, even
    // if the player's own id is there.
    const std::string theirs = botMatch ? std::to_string(botMatch->bot.id) : match->opponentChallenge.id;
    return theirs.empty() ? "UNKNOWN_UNKNOWN" : MergeStringsInOrder(theirs, mine);
}

// --- The race

void VersusMode::OnReady() {
    HUDVersus& versus = *HUD::game().versus;
    // An active display means that this has been done. Doing it again would wipe the best times
    // that are on it.
    if (versus.object().isActiveItself()) return;
    versus.object().SetActive(true);
    versus.SetOpponent(opponent.username, AvatarManager::PictureOfOpponent(AvatarManager::defaultAvatar()));
    // The default picture stands there until the real one has come. An opponent without a user id
    // keeps it.
    if (!opponent.userId.empty())
        AvatarManager::GetAvatar(*this, opponent.userId)
            .Done(*this, [this](const AvatarManager::Avatar& avatar) {
                HUD::game().versus->SetOpponent(opponent.username, AvatarManager::PictureOfOpponent(avatar));
            });
    versus.SetYourBestTime({});
    versus.SetOpponentBestTime({});
}

void VersusMode::OnRaceFrame() {
    if (!match) return;
    HUDGame& hud = HUD::game();
    // While the time is still a gift, the full time is shown, so that the player does not see it
    // run down during the countdown and then jump back.
    hud.versus->SetChallengeTime(static_cast<float>(isTimeGiven() ? match->clock.seconds : timeLeft()));
    match->isRiding = gameCore.hasRaceStarted && !isResting;
    if (!gameCore.hasRaceStarted) ShowOpponent();
    // shownOpponentTime is what has been announced so far. It makes the new leader appear once for
    // each better time and not in every frame.
    if (const auto time = match->opponentChallenge.finishTime;
        Utils::RaceTimeUtil::IsNewTimeValidAndBetter(shownOpponentTime, time)) {
        shownOpponentTime = time;
        hud.versus->SetOpponentBestTime(time);
        hud.versus->AnimateNewLeader();
    }
    if (match->hasOpponentGivenUp && !std::exchange(hasToldThatOpponentLeft, true))
        StartRoutine(TellThatOpponentLeft());
    if (isResting) return;
    hud.SetRestartButtonEnabled(canRestart() && !currentPlayer()->hasCrossedFinishLine);
    // At the gate there is no run to wait for, so it ends as soon as the time is over. A run that
    // is under way is left to HasIdledAway and to the finish.
    if (hasCountedDown && !gameCore.hasRaceStarted && timeLeft() <= 0) EndRun();
    if (HasIdledAway() && !std::exchange(hasToldThatTimeIsOver, true)) StartRoutine(TellThatTimeIsOver());
}

// A run that has begun in time counts. Who does not ride it, or not to the end, would wait for ever.
bool VersusMode::HasIdledAway() {
    constexpr double patience = 3;  // seconds
    const Player& player = *currentPlayer();
    const bool isOver = match->clock.left() <= 0 && gameCore.hasRaceStarted && !gameCore.isPaused &&
                        !player.hasCrossedFinishLine;
    // The seconds add up from frame to frame, so a call has an effect and is not a mere question.
    // Moving on or pausing sets them back to 0: 2 seconds of standing, a short roll and 2 more do
    // not reach the 3. The second limit catches the one who keeps moving but does not arrive.
    const bool isStanding = isOver && player.hasStopped();
    secondsStanding = isStanding ? secondsStanding + Application::Current().clock.frameTime : 0;
    return isOver && (secondsStanding > patience ||
                      match->clock.used() > match->clock.seconds + VersusMatch::longestLastRun);
}

Routine VersusMode::TellThatTimeIsOver() {
    constexpr float seconds = 2;
    HUD::game().ShowMidScreenText(Localisation::Text("Race/Versus/TimeOver"), seconds, 1);
    co_await Seconds(seconds);
    // If he rides again, the flag goes back to false, so that the warning can come a second time.
    hasToldThatTimeIsOver = HasIdledAway();  // he may ride on after all
    if (!hasToldThatTimeIsOver || isResting) co_return;
    // The run is handed over before EndRun, so that the match knows of it when the menu opens.
    KeepUnfinishedRun();
    EndRun();
}

// A new run of his waits until both stand at the gate.
void VersusMode::ShowOpponent() {
    // The run is taken out of the match, so it is shown once and the next call finds nothing until
    // a newer one arrives. A run that does not fit the level is thereby dropped, and the ghost
    // keeps the one it has.
    const auto run = match ? std::exchange(match->opponentRun, nullptr) : nullptr;
    if (!run || !RunRules(gameCore.level->levelData()).Fits(*run)) return;
    ghost->PlayReplay(run);
    // Stored runs do not tell what their riders wear; so theirs is what he got at first.
    if (dynamic_cast<const PlayerMatch*>(match.get()) && run->header.equipment)
        ghost->SetEquipment(*run->header.equipment);
    ghost->SetShown(true);
    ghost->Restart();
    ghost->graphics->nickCanvas->InitVersusOpponent(opponent.username);
}

// Who has a time has won by it, and need not ride to the end.
Routine VersusMode::TellThatOpponentLeft() {
    constexpr float seconds = 3;
    // This is settled before the pause, so that the text and what follows agree, even if the time
    // runs out in those 3 seconds. Who has not won yet is only told so and rides on.
    const bool hasWon = match->timeLeft() <= 0;
    HUDGame& hud = HUD::game();
    hud.versus->SetOpponentBestTime({});
    hud.ShowMidScreenText(Localisation::Text(hasWon ? "Race/Versus/OpponentLeft" : "Race/Versus/OnlyFinish"),
                          seconds, 0.5f);
    co_await Seconds(seconds);
    if (hasWon && !isResting) EndRun();
}

void VersusMode::OnStartRace() {
    Analytics::EventRaceStarted(raceId(), false, Analytics::RaceType::versus_race);
}

// What he has ridden so far counts, as long as no run has reached the finish.
void VersusMode::KeepUnfinishedRun() {
    auto& run = currentPlayer()->recording;
    // A run over the finish line reaches the match through StoreRun, and would otherwise be
    // counted here a second time. A run that has not begun or has no frames says nothing.
    if (!match || currentPlayer()->hasCrossedFinishLine || !gameCore.hasRaceStarted || run->frameCount() == 0)
        return;
    run->FinalizeReplay(0, false);
    match->TakeRun(*run);
}

void VersusMode::OnRestart(float) {
    isResting = false;
    // Without the menu PlayMatch goes on waiting, so a result that arrives during the new run is
    // shown at the next rest.
    endRaceMenu = nullptr;
    ShowOpponent();
    gameCore.permissions.allowPlayerToThrottle = hasCountedDown;
}

Routine VersusMode::DelayedFinishRace() {
    constexpr double longestWait = 0.5;  // seconds, for him to come to rest
    const Clock& clock = Application::Current().clock;
    const double end = clock.time + longestWait;
    HUD::game().versus->SetYourBestTime(static_cast<double>(currentPlayer()->raceTime));
    // He may roll out for up to half a second, and the end comes sooner if he stands. The run is
    // completed before EndRun opens the menu.
    co_await Until([&] { return currentPlayer()->hasStopped() || clock.time >= end; });
    CompleteRun();
    EndRun();
}

void VersusMode::StoreRun() {
    const Replay& run = *currentPlayer()->recording;
    // Only a faster run replaces the best one, so of two equal ones the earlier stays. It is a
    // copy, apart from the recording that the player's next run may use. The match gets every run
    // that is stored, not just the best.
    if (!bestRun || run.header.finishTime < bestRun->header.finishTime)
        bestRun = std::make_shared<Replay>(run);
    match->TakeRun(run);
}

void VersusMode::EndRun() {
    if (isExiting) return;
    isResting = true;
    // Only a run that is broken off on the track has to be frozen. At the gate or behind the
    // finish line nothing is paused.
    gameCore.isPaused = gameCore.hasRaceStarted && !currentPlayer()->hasCrossedFinishLine;
    HUD::Hide();
    gameCore.permissions.allowPlayerInput = gameCore.permissions.allowPlayerToThrottle = false;
    Service<EventSystem>().BeginUnasked();
    endRaceMenu = VersusEndRaceMenu::Open();
    endRaceMenu->Init(*this);
}

// --- The way out

void VersusMode::TellEarlyExit() const {
    if (!match) return;
    const auto& [mine, theirs] = std::pair(match->challenge.finishTime, match->opponentChallenge.finishTime);
    // The place is -1 while neither has a time, 2 when the opponent is ahead, and 1 otherwise, so
    // a draw counts as 1.
    const int place = !mine && !theirs                                           ? -1
                      : match->challenge.CompareTo(match->opponentChallenge) > 0 ? 2
                                                                                 : 1;
    Analytics::VersusExitRaceEarly(stats().versusMatchesPlayed, dynamic_cast<const BotMatch*>(match.get()),
                                   record().trophies, record().tier, static_cast<float>(match->clock.used()),
                                   place, static_cast<float>(currentPlayer()->equipment().bike.tier()),
                                   match->challenge.levelId);
}

void VersusMode::ExitToMenu() {
    if (!isExiting && timeLeft() > 0) TellEarlyExit();
    PlayMode::ExitToMenu();
}

void VersusMode::OnQuit() {
    TellEarlyExit();
}
