/*
 * Runs one race of the career, from loading to paying out. LoadGame makes the mode, and Load
 * fetches the level, finds the opponents and starts the wait at the gate. During the race the
 * hooks drive the overlay, the missions and the restart button. At the finish BookFinish works out
 * the place, books progress and prizes and begins the list of saves. StoreRun adds the run to that
 * list, so it has to come later, and DelayedFinishRace shows the outcome and waits for the list.
 * Prizes go through names that the wallet remembers, which keeps a repeated race from paying them
 * again.
 */
#include "game/career/CareerMode.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Onboarding.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerMenu.h"
#include "game/career/CareerOverlay.h"
#include "game/career/EndRaceMenu.h"
#include "game/career/HUDTrackChallengeToast.h"
#include "game/career/MissionWatcher.h"
#include "game/economy/CareerManager.h"
#include "game/economy/OpponentEquipmentManager.h"
#include "game/economy/Prizes.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/levels/Level.h"
#include "game/levels/RunRules.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/play/PausePopup.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/services/Analytics.h"
#include "game/services/Audio.h"
#include "game/services/GameABTests.h"
#include "game/simulation/ReplayFinish.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

using namespace Engine;
using namespace ZarvoNet::Qrux::UserData;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(CareerMode)

namespace {

// Pays for the places that are new, each of them once, and tells for what. The experience is only counted.
Reward PayPlaces(int zoneNumber, int trackIndex, int before, int placement) {
    // The wallet knows a prize by this text, so another spelling would pay old prizes anew. Tracks
    // and places count from 0 in the arguments and from 1 in the names: zone 2, index 4 and place
    // 0 give career_completed_track_reward_zone2_track5_place1.
    const std::string source = "career_completed_track_reward_zone" + std::to_string(zoneNumber) + "_track" +
                               std::to_string(trackIndex + 1);
    Reward paid;
    Wallet& wallet = Service<Wallet>();
    for (const auto& [place, prize] :
         CareerManager::GetRewards(zoneNumber, trackIndex + 1, before, placement)) {
        Reward reward = Prizes::WithoutDuplicates(prize);
        wallet.Once(source + "_place" + std::to_string(place + 1), [&] {
            // Added while the experience is still in it, because the caller has to bring that into
            // the progression, as CompleteTrack and PayMissedPrizes do. The zero below then keeps
            // it out of what EarnReward gets.
            paid = paid + reward;
            wallet.EarnExperience(reward.xp);
            reward.xp = 0;
            wallet.EarnReward(reward, source);
        });
    }
    return paid;
}

}  // namespace

// --- The way in

Promise<> CareerMode::LoadGame(LevelManager::Meta levelMeta, bool isOnboarding) {
    auto& mode = Create<CareerMode>();
    mode.currentPlayingZoneNumber = CareerManager::GetZoneNumber(levelMeta->id);
    mode.zoneTrackNumber = CareerManager::GetTrackNumber(levelMeta->id);
    mode.isBoss = CareerManager::IsBossTrack(mode.zoneTrackNumber);
    mode.isOnboarding = isOnboarding;
    // The move comes last, since the lookups above still read the id through the parameter.
    mode.levelMeta = std::move(levelMeta);
    return mode.Load();
}

Promise<> CareerMode::Load() {
    Stats& stats = UserDataManager::Get<Stats>().data;
    // Counted and saved before anything is loaded, so a race that fails to load counts as well.
    // The attempts begin at 0 because WaitForGateDrop raises them at each start, the first one
    // included.
    stats.attemptsOnCurrentLevel = 0;
    ++stats.totalAttempts;
    ++stats.tracksPlayed;
    UserDataManager::Get<Stats>().Save();

    LevelData level;
    try {
        level = co_await LevelManager::LoadLevelData(*this, levelMeta);
        if (isOnboarding) Analytics::StartupEvent("download_replays");
        co_await FindOpponents(level);
    } catch (...) {
        // The caller gets the failure, but a half-made mode must not stay behind in the scene.
        object().Remove();
        throw;
    }
    if (isOnboarding) Analytics::StartupEvent("load_players");
    // The level is given away here, so FindOpponents, which reads its replays and rules, has to be
    // through.
    co_await LoadLevel(std::move(level));
    if (isOnboarding) Analytics::StartupEvent("batch_level");
    StartRoutine(WaitForGateDrop(true));
    Analytics::SetUserProperty("last_recorded_action",
                               "started track on zone " + std::to_string(currentPlayingZoneNumber));
}

// When a race is only watched, nobody takes the player's seat, so one more is counted and a ghost
// can fill it. With 4 players FindOpponents wants 3 ghosts for a normal race and 4 for a watched
// one.
int CareerMode::numberOfPlayers() {
    return debug().numberOfPlayers.value_or(GameABTests::career.numberOfPlayers.Get()) + debug().watchRace;
}

Promise<> CareerMode::FindOpponents(const LevelData& level) {
    constexpr double longestWait = 3;  // seconds; the race begins with the stored ghosts alone then
    const Replays& stored = level.replays;
    opponents = stored;
    if (isBoss) {
        if (stored.empty()) throw Rejection("The boss is not there");
        opponents.resize(1);
        // The list holds shared pointers, so this dresses the run that the level holds, too.
        opponents.front()->header.equipment =
            OpponentEquipmentManager::GetBossEquipment(currentPlayingZoneNumber);
        co_return;
    }
    // One seat is the player's. With 4 players and 1 stored ghost 2 are missing; with 5 stored
    // ones the result is -2 and the list is cut to the first 3. The lower bound of 0 keeps a
    // negative number from turning into a huge size.
    const int missing = numberOfPlayers() - 1 - static_cast<int>(stored.size());
    if (missing < 0) opponents.resize(static_cast<size_t>(std::max(numberOfPlayers() - 1, 0)));
    if (missing < 1) co_return;
    double slowest = 0;
    for (const auto& replay : stored)
        slowest = std::max(slowest, static_cast<double>(replay->header.finishTime));
    const auto others = DownloadReplays(*this, levelMeta->id, missing, slowest);
    const Clock& clock = Application::Current().clock;
    const double latest = clock.unscaledTime + longestWait;
    // A failure ends the wait as well as an answer does, so it does not cost the whole 3 seconds.
    // In both bad cases the stored ghosts are already in the list and race alone.
    co_await Until([&] { return !others.isPending() || clock.unscaledTime > latest; });
    if (!others.isResolved()) co_return;
    const RunRules rules(level);
    // Runs that break the rules of this level are dropped and not replaced, so the field may stay
    // smaller than wanted.
    std::ranges::copy_if(others.value(), std::back_inserter(opponents),
                         [&](const auto& run) { return rules.Fits(*run); });
}

Promise<CareerMode::Replays> CareerMode::DownloadReplays(Component& listener, std::string levelId,
                                                         int numReplays, double slowestTime) {
    using namespace ZarvoNet::API;
    constexpr double gaps[] = {0.3f, 1.5, 2.0};  // seconds, then one more for each
    std::vector<double> times;
    // One time for each ghost that is wanted, spread out so that they do not finish together.
    // After a slowest time of 30 seconds, five ghosts are sought from 30.3, 31.5, 32, 33 and 34
    // seconds on.
    for (int i = 0; i < numReplays; ++i) times.push_back(slowestTime + (i < 3 ? gaps[i] : i));
    const auto request = Qrux::GetHighscoresByTime::SendRequest(
        listener, {.boardId = GetSlowBoardId(levelId), .slowerThanTimes = times});
    const auto found = co_await request;

    std::vector<Promise<ZarvoNet::ZNFile>> downloads;
    for (const auto& score : found.scores)
        if (!score.blobKey.empty()) downloads.push_back(GetBlob::SendRequest(listener, {score.blobKey}));
    // Waits for the failed downloads, too, instead of stopping at the first of them. The try below
    // stands inside the loop for the same reason: a bad run costs one ghost and not the whole
    // list.
    co_await AllSettled(downloads);
    Replays runs;
    for (const auto& download : downloads) {
        try {
            if (download.isRejected()) throw Rejection(download.failure());
            auto run = std::make_shared<Replay>(download.value().data, 0);
            if (!IsFinishTrue(*run)) throw std::runtime_error("It does not reach the finish");
            runs.push_back(std::move(run));
        } catch (const std::exception& error) {
            Log::Warning("A run of another player is left out: " + std::string(error.what()));
        }
    }
    co_return runs;
}

void CareerMode::AddRacers() {
    if (!debug().watchRace) AddLocalPlayer(true).onCrash.Add(*this, [this] { TellTrackEvent("crash"); });
    for (const auto& run : opponents) {
        Player& ghost = AddReplay(run);
        if (isBoss) ghost.username = OpponentEquipmentManager::GetBossName(currentPlayingZoneNumber);
        if (isOnboarding) {
            Equipment plain = ghost.equipment();
            plain.SetToDefaultDecals();
            ghost.SetEquipment(plain);
        }
    }
    // Nobody plays in a watched race, so the first ghost stands in. Other methods, such as
    // TellTrackEvent, read the current player without asking whether there is one.
    if (debug().watchRace) SetCurrentPlayer(*gameCore.players().front());
    gameCore.permissions.allowPlayerToThrottle = false;
}

std::unique_ptr<TrickWatcher> CareerMode::MakeTrickWatcher(const Player& player) const {
    return std::make_unique<MissionWatcher>(player);
}

void CareerMode::OnReady() {
    MissionManager::InitializeCurrentCareerTrackChallenges(levelMeta->id);
    // Made once and kept, since the overlay remembers that a race has been run and places its
    // cards differently at the next gate.
    if (!overlay) overlay = CareerOverlay::Add(*this);
    overlay->ShowGate();
}

void CareerMode::OnHalt(PausePopup& popup) {
    if (MissionManager::currentTrack().challenges.empty()) return;
    const SceneObject& cards = Resources::Load<Template>("HUD/PausedChallenges")->Instantiate(&*popup.panels);
    HUDTrackChallengeToast::ShowTrack(cards, *this, true);
}

// --- The race

std::string CareerMode::raceId() const {
    // Load has raised the count, so two races on one track differ, while OnRestart leaves it alone
    // and a restarted race keeps its id.
    return levelMeta->id + "_" + std::to_string(UserDataManager::Get<Stats>().data.tracksPlayed);
}

// He came from the map, but for his first races.
std::string CareerMode::menuTerm() const {
    for (const Menu<>* menu = Menu<>::current(); menu; menu = menu->parent)
        if (dynamic_cast<const CareerMenu*>(menu)) return "Menus/Career/Map";
    return PlayMode::menuTerm();
}

void CareerMode::TellTrackEvent(std::string_view name) const {
    Analytics::CareerTrackEvent(name, CareerManager::DescribeTrack(levelMeta->id), localPlayerPosition(),
                                currentPlayer()->raceTime);
}

// Until it ends the throttle does nothing, so that the race does not begin by a key that is still held, or
// behind the loading screen.
Routine CareerMode::WaitForGateDrop(bool isFirstStart) {
    constexpr double lock = 0.25;  // seconds
    gameCore.permissions.allowPlayerToThrottle = false;
    ++UserDataManager::Get<Stats>().data.attemptsOnCurrentLevel;
    UserDataManager::Get<Stats>().Save();
    co_await Seconds(lock);
    if (isFirstStart) co_await Until([] { return !isCovered(); });
    gameCore.permissions.allowPlayerToThrottle = true;
}

void CareerMode::OnStartRace() {
    overlay->StartRace();
    levelMeta->CountAttempt();
    Analytics::EventRaceStarted(raceId(), false, Analytics::RaceType::career_race);
}

void CareerMode::BeforeRestart() {
    // The event carries the place and time of the attempt that ends, so it is told before the
    // restart.
    TellTrackEvent("restart");
    MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::AbortCurrentRace});
}

void CareerMode::OnLeaveRace() {
    MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::AbortCurrentRace});
}

void CareerMode::OnRestart(float) {
    lastTimer = 0;
    HUD::game().AnimateRestartButton(false);
    StartRoutine(WaitForGateDrop(false));
}

void CareerMode::OnRaceFrame() {
    if (!currentPlayer()->isStartGateOpen() || !HUD::isShowingGame()) return;
    constexpr float farBehind = 50;  // metres
    constexpr double patience = 3;   // seconds
    const size_t place = static_cast<size_t>(localPlayerPosition());
    // Places count from 1 and the ranking from 0, so place - 2 is the racer just ahead: for the
    // last of 4 that is entry 2, the third. Asking for a place above 1 first keeps the index from
    // going below 0.
    const bool isFarBehind =
        place > 1 && place == ranking().size() &&
        ranking()[place - 2]->distanceTraveled() - currentPlayer()->distanceTraveled() > farBehind;
    // A single frame within the distance sets the time back to 0, so the seconds have to pass
    // without a break.
    lastTimer = isFarBehind ? lastTimer + Application::Current().clock.frameTime : 0;
    const bool isTumbling = currentPlayer()->isRagdolling;
    // Between the two conditions the button stays as it was. A third who gets up again keeps it
    // moving, and it rests when he is first or second, upright and not long left behind.
    if ((place > 2 && isTumbling) || lastTimer > patience)
        HUD::game().AnimateRestartButton(true);
    else if (place < 3 && !isTumbling)
        HUD::game().AnimateRestartButton(false);
}

// --- The finish

void CareerMode::OnCrossedFinishLine(Player& player) {
    if (&player == currentPlayer())
        Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::EndRace, {.fadeTime = 0.5f});
}

void CareerMode::PayMissedPrizes() {
    Wallet& wallet = Service<Wallet>();
    // The server counts what accounts have got. An older wallet does not know the names of prizes that it
    // got, and a long list has forgotten the first ones.
    if (Service<ZarvoNet::GlobalSettings>().isLoggedIn() || wallet.isOlderThanNames() ||
        wallet.doneOnce.size() >= ZarvoNet::API::Qrux::SynchronizeWallet::mostDoneOnce)
        return;
    Reward missed;
    for (const Career::ZoneProgress& zone : UserDataManager::Get<Career>().data.zones)
        for (int track = 0; track < zone.totalTracks(); ++track)
            if (const int place = zone.GetTrackProgress(track)->bestPlacement; place >= 0)
                missed = missed + PayPlaces(zone.zoneNumber, track, -1, place);
    if (missed.isEmpty()) return;
    auto& progression = UserDataManager::Get<PlayerProgression>();
    progression.data.AddXp(missed.xp);
    progression.Save();
    wallet.Save();
}

// Changes the records without saving them. BookFinish does that afterwards for the wallet, the
// progression and the career, and another caller has to do the same.
CareerMode::Payment CareerMode::CompleteTrack(int zoneNumber, int trackIndex, bool won, int placement) {
    Career& career = UserDataManager::Get<Career>().data;
    // Read before UpdateProgress can replace it, since the old and the new place together decide
    // which prizes are due. Whoever improves from third to first passes on 2 and 0.
    const int before = career.GetTrackPlacement(zoneNumber, trackIndex);
    career.UpdateProgress(trackIndex, zoneNumber, placement, won);
    Payment payment{.reward = PayPlaces(zoneNumber, trackIndex, before, placement)};
    // Added apart from the rest, since the menu shows how it brings the player on.
    const int xp = std::exchange(payment.reward.xp, 0);
    payment.xpProgress = UserDataManager::Get<PlayerProgression>().data.AddXp(xp);
    CareerManager::InitZoneProgress(zoneNumber);  // opens the next track
    return payment;
}

std::vector<const TrackChallenge*> CareerMode::TellMissions(float bestGhostTime, bool won) const {
    const float time = currentPlayer()->raceTime;
    // The events come before the question for completed challenges, so that the answer takes in
    // this finish. After a defeat the list is empty and PayChallenges has nothing to pay.
    MissionManager::OnRaceEvent(
        {.kind = MissionEvent::Kind::FinishTimesCollected, .seconds = time, .bestEnemyTime = bestGhostTime});
    MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::FinishRace, .didPlayerWin = won});
    if (won) MissionManager::OnWinCareerRace();
    return won ? MissionManager::CalculateCurrentCompletedCareerTrackChallenges()
               : std::vector<const TrackChallenge*>();
}

void CareerMode::PayChallenges(const std::vector<const TrackChallenge*>& completed) const {
    const auto reward = CareerManager::GetChallengeReward(currentPlayingZoneNumber);
    if (!reward) return;
    const std::string source = "career_challenge_reward_zone" + std::to_string(currentPlayingZoneNumber) +
                               "_track" + std::to_string(zoneTrackNumber);
    Wallet& wallet = Service<Wallet>();
    // The id in the name lets each challenge of a track be paid on its own, and once. The track
    // number already counts from 1 here, unlike in PayPlaces.
    for (const TrackChallenge* challenge : completed)
        wallet.Once(source + '_' + challenge->id, [&] { wallet.EarnReward(*reward, source); });
}

void CareerMode::BookFinish() {
    outcome = {.results = results()};
    const float time = currentPlayer()->raceTime;
    float bestGhostTime = std::numeric_limits<float>::max();
    for (const auto& racer : outcome.results.players) {
        if (racer.type != UserTrackResult::PlayerType::Replay) continue;
        bestGhostTime = std::min(bestGhostTime, racer.time);
        // Each ghost that was strictly faster moves the player back by one, and a tie goes to him.
        // With 32 seconds against 31, 32 and 33 his placement is 1, the second place.
        outcome.placement += racer.time < time;
    }
    outcome.results.Sort();
    const bool won = Career::DidWinByPlacement(outcome.placement, isBoss);

    // Who is still being taught gets the whole reward for any place on the podium.
    const bool isTaught =
        GameABTests::onboarding.version() != OnboardingVersion::NoOnboarding &&
        !UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career.hasExplainedMainMenu;
    // The raised place goes into the career's progress as well as into the prizes: a third, 2, is
    // booked as 0, while 3 stays 3. The outcome keeps the real place, and won was decided by it.
    const int rewardPlacement = isTaught && outcome.placement < 3 ? 0 : outcome.placement;
    outcome.payment = CompleteTrack(currentPlayingZoneNumber, zoneTrackNumber - 1, won, rewardPlacement);
    outcome.challenges = TellMissions(bestGhostTime, won);
    PayChallenges(outcome.challenges);

    // All of it is saved at once: whoever leaves now has neither lost nor won twice.
    saves = {Service<Wallet>().Save()};
    UserDataManager::Get<PlayerProgression>().Save();
    UserDataManager::Get<Career>().Save();
    if (!outcome.challenges.empty()) UserDataManager::Get<Missions>().Save();
    Service<Wallet>().Synchronize();
    Analytics::CareerTrackEvent("finish_race", CareerManager::DescribeTrack(levelMeta->id),
                                outcome.placement + 1, time);
}

void CareerMode::StoreRun() {
    if (!shouldAddHighscore()) return;
    const float time = currentPlayer()->raceTime;
    saves.push_back(StoreTime({.highscore = {{time}, levelMeta->id}}));
    // Of his slow runs the first one stays.
    const auto& ghosts = gameCore.level->levelData().replays;
    // The last stored ghost is taken for the slowest. If it needed 35 seconds, a run of 36 goes to
    // the slow board as well, from which DownloadReplays draws opponents for others, and a run of
    // 34 does not.
    if (!isBoss && !ghosts.empty() && time > ghosts.back()->header.finishTime)
        saves.push_back(
            StoreTime({.highscore = {{time}, GetSlowBoardId(levelMeta->id)}, .overwriteSlowerScore = false}));
}

Routine CareerMode::DelayedFinishRace() {
    co_await Until([this] { return isAtRest(); });
    EndRide();
    endRaceMenu = EndRaceMenu::Open();
    // Input stays off for as long as this local lives, which is until the saves have settled. A
    // save that fails ends the wait, too, so the player is not locked in.
    const auto locked = Service<EventSystem>().SwitchOff();
    endRaceMenu->InitCareer(*this, outcome);
    co_await AllSettled(saves);
}

void CareerMode::FinishWatchReplay() {
    PlayMode::FinishWatchReplay();
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::EndRace,
                                         {.volume = EndRaceMenu::musicVolume, .fadeTime = 0.5f});
}

// --- The way out

void CareerMode::ExitToMenu() {
    // After the finish BookFinish has already told how the race ended, and an exit that is under
    // way is not told again.
    if (!isExiting && !currentPlayer()->hasCrossedFinishLine) TellTrackEvent("exit_race");
    PlayMode::ExitToMenu();
    Service<Audio>().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 0.5f});
}
