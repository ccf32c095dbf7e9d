/*
 * Leads a race from loading to leaving: it has GameCore build the level, adds, names and ranks the
 * racers, and passes on what happens to hooks and news. Every way in goes through Prepare, which
 * ends in BeReady, as Restart does; from then on the frame and step handlers work for as long as
 * the session is loaded. While the current racer is a replay, OnMoment still hears of the ride,
 * but the hooks and news for its start, steps and finish are skipped.
 */
#include "game/race/GameMode.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/RandomProfileGenerator.h"
#include "game/foundation/News.h"
#include "game/foundation/ScreenTimeoutUtil.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/levels/LevelManager.h"
#include "game/levels/StartLine.h"
#include "game/race/BikeOverride.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/PlayerInput.h"
#include "game/race/RaceButtonHandler.h"
#include "game/race/RaceCamera.h"
#include "game/race/RaceCounts.h"
#include "game/services/GameABTests.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <utility>

using namespace Engine;
using Moment = RaceNews::Moment;

namespace {

bool AreNamesShown(const GameMode& mode) {
    return mode.showPlayerNames() && !GameMode::debug().hidePlayerNames;
}

// His name tells which racer is the player's, at the start and whenever bikes overlap.
void PointOutPlayer(const GameMode& mode) {
    constexpr float atStart = 3;          // seconds
    constexpr Vector2 apart{2.2f, 1.8f};  // metres
    const Player& own = *mode.currentPlayer();
    const auto overlaps = [&](const Player* other) {
        // Both distances must be small: a bike 2 m ahead and 1 m higher overlaps, one 2 m ahead
        // and 1.9 m higher does not.
        const Vector3 way = glm::abs(other->bikePosition() - own.bikePosition());
        return other != &own && other->isShown() && way.x < apart.x && way.y < apart.y;
    };
    const bool isUnclear = mode.gameCore.raceClock.pausableTime < atStart ||
                           std::ranges::any_of(mode.gameCore.players(), overlaps);
    NickCanvas& name = *own.graphics->nickCanvas;
    isUnclear ? name.Show() : name.Hide(0.5);
}

// He rides none of the racers.
bool IsLookingOn(const GameMode& mode) {
    // A race with no racers at all does not count as looking on.
    return mode.isWatchingReplay() || (!mode.currentPlayer() && !mode.gameCore.players().empty());
}

// The player rides, but looks at another window, or has lost his controller.
bool IsAwayFromRace(const GameMode& mode) {
    // Turns false as soon as the race is paused, so OnFrame does not ask for the pause again in
    // every frame.
    const Player* own = mode.currentPlayer();
    return (!Screen::hasFocus() || Controllers::hasGone()) &&
           mode.pauseExitAction() != GameMode::PauseExitAction::None && !mode.isExiting && own &&
           mode.gameCore.hasRaceStarted && !mode.gameCore.isPaused && !own->hasCrossedFinishLine;
}

}  // namespace

GameMode::DebugSettings& GameMode::debug() {
    static PerRun<DebugSettings> settings;
    return *settings;
}

std::string GameMode::levelSettingsPrefix() {
    std::string prefix = GameABTests::global.replaySettingsPrefix.Get();
    // A prefix "a" becomes "a_", while "a_" and an empty one stay as they are.
    if (!prefix.empty() && !prefix.ends_with('_')) prefix += '_';
    return prefix;
}

std::unique_ptr<TrickWatcher> GameMode::MakeTrickWatcher(const Player&) const {
    return std::make_unique<TrickWatcher>();
}

// --- The way into a race

Promise<> GameMode::LoadLevel(std::string levelId) {
    // Prepare gets the whole chain, so a failure to fetch the data removes the mode just as a
    // failure to build the level does.
    return Prepare(LevelManager::LoadLevelData(*this, levelId).Then(*this, [this](const LevelData& data) {
        return gameCore.LoadLevel(data);
    }));
}

Promise<> GameMode::LoadLevel(LevelData data) {
    return Prepare(gameCore.LoadLevel(std::move(data)));
}

Promise<> GameMode::RebuildLevel(Level& level, LevelData data) {
    // The racers go while gameCore still holds the level they ride on, because their removal
    // reaches its gate and the camera.
    ClearPlayers();
    return Prepare(gameCore.RebuildLevel(level, std::move(data)));
}

Promise<> GameMode::Prepare(Promise<> built) {
    try {
        co_await built;
        gameCore.level->startLine().hasPhysicalStartGate = hasPhysicalStartGate();
        AddRacers();
        // The looks of all racers are requested before the first wait, so they load side by side
        // and the slowest one sets the time.
        std::vector<Promise<>> looks;
        for (const Player* player : gameCore.players()) looks.push_back(player->looks());
        co_await All(looks);
        NameRacers();
        gameCore.Restart();
        gameCore.raceCamera->Settle();
        Rank();
        // Until now OnFrame, OnLateFrame and OnFixedStep returned at once, so none of them met
        // racers without a name, a look or a place at the gate.
        gameCore.isLoaded = true;
        UpdateSyncing();
        BeReady();
    } catch (...) {
        // Removing the mode takes down the half-built session through OnRemove; throwing again
        // tells the reason to whoever holds the promise.
        object().Remove();
        throw;
    }
}

void GameMode::BeReady() {
    Service<PlayerInput>().ForgetPresses();  // they were for the menu from which he comes
    ShowNames();
    ShowOverlay();
    OnMoment(Moment::Ready);
    if (isWatchingReplay()) return;
    OnReady();
    Tell(Moment::Ready);
}

void GameMode::Tell(Moment moment) {
    News<RaceNews>()({*this, moment});
}

void GameMode::NameRacers() const {
    const auto isNameless = [](const Player* player) { return player->username.empty(); };
    // When everybody has a name, the generator is neither made nor saved.
    if (std::ranges::none_of(gameCore.players(), isNameless)) return;
    RandomProfileGenerator generator;
    for (Player* player : gameCore.players())
        if (isNameless(player)) player->username = generator.NextName();
    generator.Save();
}

void GameMode::ShowNames() const {
    if (!AreNamesShown(*this)) return;
    for (const Player* player : gameCore.players())
        player->graphics->nickCanvas->Init(player->username, player->isPlayersOwn());
}

// Who only looks on at several runs chooses whom he follows.
void GameMode::ShowOverlay() {
    // The choice is offered for two runs of others, but not for a single run, nor when the current
    // racer is the player's own.
    if (IsLookingOn(*this))
        HUD::ShowSpectator(*this, !(current && current->isPlayersOwn()) && gameCore.players().size() > 1);
    else
        HUD::ShowGame(*this);
}

void GameMode::Restart() {
    const bool isWatching = isWatchingReplay();
    // The run is kept, counted and measured before gameCore.Restart puts the racers back to the
    // gate. OnRestart comes after that, so it gets the old distance as an argument.
    KeepRun();
    if (!isWatching) BeforeRestart();
    const float distanceTraveled = current ? current->distanceTraveled() : 0;
    if (current && !isWatching) {
        if (countsRides()) RaceCounts::OnRestart(*current);
        trickDetector->Reset();
    }
    gameCore.Restart();
    gameCore.raceCamera->OnRestart();
    Rank();
    OnMoment(Moment::Restart);
    if (!isWatching) {
        OnRestart(distanceTraveled);
        Tell(Moment::Restart);
    }
    BeReady();
}

void GameMode::BeginRide() {
    // Ends the driving by itself, so that with auto throttle the bike waits for a new press.
    gameInput.OnRespawn();
    if (raceButtons) raceButtons->OnRestart();
}

void GameMode::SetAutoThrottle(bool isOn) {
    gameInput.hasAutoThrottle = isOn;
    // The setting only affects later presses; a bike that is already throttling by itself has to
    // be stopped here.
    if (!isOn && current && current->physics) current->physics->autoThrottling = false;
}

// --- The racers

void GameMode::SetCurrentPlayer(Player& player) {
    current = player;
    gameCore.raceCamera->currentPlayer = player;
    // The detector is built on the watcher, so the two are always replaced together and in this
    // order.
    trickWatcher = MakeTrickWatcher(player);
    trickDetector.emplace(*trickWatcher);
}

int GameMode::PlaceOf(const Player* player) const {
    // The leader at index 0 gets place 1. Null is ruled out separately, because a reference in the
    // ranking whose racer is gone would match it.
    const auto found = std::ranges::find(order, player, &Ref<Player>::get);
    return player && found != order.end() ? static_cast<int>(found - order.begin()) + 1 : 0;
}

Player& GameMode::AddLocalPlayer(bool shouldRecordReplay, bool shouldForceDefaultBike) {
    Equipment worn = equipment.value_or(ownEquipment());
    const auto& meta = gameCore.level->levelData().meta;
    // A level without meta counts as tier 1. When the default bike is forced, a tier 3 bike on a
    // tier 2 level gives way to a random one of tier 2, and the other equipment stays.
    const int tier = meta ? meta->targetBikeTier : 1;
    if (shouldForceDefaultBike && (!worn.hasValidBike() || worn.bike.tier() != tier))
        worn.bike = Equipment::Bike::CreateRandom(tier, true);
    return AddLocalPlayerWithEquipment(worn, shouldRecordReplay);
}

Player& GameMode::AddLocalPlayerWithEquipment(const Equipment& worn, bool shouldRecordReplay) {
    Player& player = AddPlayer(Player::InstantiateLocalPlayer(*gameCore.level, worn, shouldRecordReplay));
    // Only racers added here send the news of a crash; dummies, replays and computer drivers do
    // not.
    player.onCrash.Add(*this, [this] { Tell(Moment::Crash); });
    SetCurrentPlayer(player);
    return player;
}

Player& GameMode::AddDummyPlayer(bool shouldRecordReplay) {
    return AddPlayer(Player::InstantiateLocalPlayer(*gameCore.level, ownEquipment(), shouldRecordReplay));
}

Player& GameMode::AddLocalPlayerVesk() {
    return AddPlayer(Player::InstantiateLocalPlayerVesk(*gameCore.level, ownEquipment()));
}

GameMode::Equipment GameMode::ownEquipment() {
    return UserDataManager::Get<Equipment>().data.ForRacer();
}

Promise<> GameMode::UpdateCurrentPlayerEquipment() {
    return current ? current->SetEquipment(ownEquipment()) : Promise<>::Resolved();
}

Player& GameMode::AddReplay(std::shared_ptr<Replay> replay) {
    return AddPlayer(Player::InstantiateReplay(*gameCore.level, std::move(replay)));
}

Player& GameMode::AddPlayer(Player& player) {
    gameCore.AddPlayer(player);
    return player;
}

void GameMode::RemovePlayer(Player& player) {
    // Comes before the removal of his object, while the reference in the ranking still points to
    // him and can be found.
    std::erase(order, &player);
    gameCore.RemovePlayer(player);
}

void GameMode::ClearPlayers() {
    while (!gameCore.players().empty()) RemovePlayer(*gameCore.players().back());
}

void GameMode::Rank() {
    timeSinceRanking = 0;
    order = gameCore.players();
    // The sort is stable, so racers of whom neither is ahead keep the order in which they joined.
    std::ranges::stable_sort(order, [](const Player* a, const Player* b) { return a->IsAheadOf(*b); });
}

bool GameMode::isOver() const {
    // With no racers the test holds as well, so a loaded but empty race counts as over.
    return gameCore.isLoaded && std::ranges::all_of(gameCore.players(), [](const Player* player) {
               return player->hasCrossedFinishLine;
           });
}

bool GameMode::shouldAddHighscore() const {
    constexpr float longest = 600;  // seconds
    // A time of exactly 600 seconds still counts; 0, which a racer without a time has, does not.
    // Either cheating setting, an active BikeOverride or a missing recording rules the time out.
    return debug().winRaceTime <= 0 && debug().earlyFinishLinePosition < 1 && !Service<BikeOverride>().isOn &&
           current && current->recording && current->raceTime > 0 && current->raceTime <= longest;
}

// --- Frames and steps

void GameMode::OnFrame() {
    if (!gameCore.isLoaded) return;
    constexpr double rankingInterval = 0.25;
    const double frameTime = Application::Current().clock.frameTime;
    // Time gathers only after the start. With frames of 0.1 seconds the third one, at 0.3, is the
    // first above the interval and ranks anew, which sets the count back to 0.
    if (gameCore.hasRaceStarted) timeSinceRanking += frameTime;
    if (timeSinceRanking > rankingInterval) Rank();
    // Asked in every frame, because isPaused and the finish can change without a call to this
    // class.
    UpdateSyncing();
    if (current && gameCore.hasRaceStarted && AreNamesShown(*this)) PointOutPlayer(*this);
    if (isWatchingReplay()) return;
    if (IsAwayFromRace(*this)) OnPauseWanted();
    if (current && gameCore.hasRaceStarted && !gameCore.isPaused)
        trickDetector->CheckForTricks(*current->physics, current->snapshot, static_cast<float>(frameTime));
    OnRaceFrame();
}

void GameMode::OnLateFrame() {
    if (!gameCore.isLoaded) return;
    const Camera& camera = *gameCore.raceCamera->object().Find<Camera>();
    // One list, empty at the start of each frame, is handed from racer to racer in the order in
    // which they joined.
    std::vector<Rect> names;
    for (const Player* player : gameCore.players())
        player->graphics->nickCanvas->Follow(player->riderPosition(), camera, names);
}

void GameMode::OnFixedStep() {
    if (!gameCore.isLoaded) return;
    // Comes before the tick, which reads the keys that the script presses.
    if (script) FollowScript();
    gameCore.FixedTick();
    // A racer's step may have led to the end of the session, and the hooks below expect one that
    // stands.
    if (!gameCore.isLoaded) return;
    if (!isWatchingReplay()) OnRaceStep();
    // Both wishes are read and then cleared before either is acted on. ClearRaceButtons leaves
    // them alone and UpdateBoundInput keeps a wish that is set, so one press would otherwise
    // restart the race in every step. A restart goes before a pause; if it is not allowed now, the
    // pause still gets its turn.
    const bool wantsRestart = gameInput.restart(), wantsPause = gameInput.pause();
    gameInput.SetRestart(false);
    gameInput.SetPause(false);
    if (wantsRestart && mayRestart())
        Restart();
    else if (wantsPause && !isExiting)
        OnPauseWanted();
}

void GameMode::FollowScript() {
    // Each entry lasts one fixed step. Every key is either pressed or released, so none stays down
    // from the entry before.
    const PhysicsInput& wanted = script->At(step++);
    const auto hold = [](Key key, bool isHeld) { isHeld ? Keys::Press(key) : Keys::Release(key); };
    hold(Key::Up, wanted.throttle || wanted.go);
    hold(Key::Down, wanted.brake);
    hold(Key::Left, wanted.leanLeft);
    hold(Key::Right, wanted.leanRight);
}

bool GameMode::mayRestart() const {
    // An onlooker may always start again. A rider needs an open gate, since before that he still
    // stands where a restart would put him, and after the finish the kind of race decides.
    if (IsLookingOn(*this)) return true;
    return canRestart() && current && current->isStartGateOpen() &&
           (!current->hasCrossedFinishLine || canRestartAfterFinishLine());
}

// Nothing that can wait is sent or fetched while the player rides.
void GameMode::UpdateSyncing() {
    // Waiting at the gate counts as riding too. The pause is requested once and lasts as long as
    // syncPause is held; letting go of it at the finish, in a pause or on leaving ends it.
    const bool isRiding = current && !current->hasCrossedFinishLine && !gameCore.isPaused;
    if (!isRiding)
        syncPause = nullptr;
    else if (!syncPause)
        syncPause = Service<ZarvoNet::GlobalSettings>().PauseSyncing();
}

// --- What the race session tells

void GameMode::TellStart() {
    constexpr double nameTime = 1.5;  // seconds
    // The current racer's name is left alone, because PointOutPlayer decides about it from frame
    // to frame.
    for (const Player* player : gameCore.players())
        if (player != current) player->graphics->nickCanvas->Hide(nameTime);
    OnMoment(Moment::Start);
    if (isWatchingReplay()) return;
    RaceCounts::OnStart();
    OnStartRace();
    Tell(Moment::Start);
}

void GameMode::TellFinish(Player& player) {
    const bool isOwn = &player == current;
    if (isWatchingReplay()) {
        // Of a watched race only the current racer's finish is passed on, and only to OnMoment; no
        // statistics or hooks follow.
        if (isOwn) OnMoment(Moment::Finish);
        return;
    }
    if (isOwn) {
        // The ranking may be a quarter of a second old, so it is made anew before the overlay and
        // the hooks ask for the final place.
        Rank();
        if (countsRides()) RaceCounts::OnFinish(player);
        if (HUD::isShowingGame()) HUD::game().ShowFinish();
        OnMoment(Moment::Finish);
    }
    // Called for every racer, while the news goes out for the current one alone and after the mode
    // has dealt with his finish.
    OnCrossedFinishLine(player);
    if (isOwn) Tell(Moment::Finish);
}

void GameMode::OnShow() {
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::Never);
}

void GameMode::OnHide() {
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::NotInGame);
}

void GameMode::OnPause(bool isPaused) {
    if (!isPaused) return;
    // The program may end during a pause without another call, so the run and the counts are
    // stored now; coming back needs nothing.
    KeepRun();
    RaceCounts::Save();
}

void GameMode::OnRemove() {
    syncPause = nullptr;
    // The run is kept and everybody is told while level and racers still exist; gameCore.Destroy
    // has to stay last.
    KeepRun();
    OnMoment(Moment::Leave);
    OnLeaveRace();
    Tell(Moment::Leave);
    const bool isRiding = current && gameCore.hasRaceStarted && !isWatchingReplay();
    // There is no level when loading failed early. Otherwise its data is always handed over, but
    // the racer only if he had started, was no replay and his rides count; else null stands in his
    // place.
    if (gameCore.level)
        RaceCounts::OnLeave(isRiding && countsRides() ? &*current : nullptr, gameCore.level->levelData());
    HUD::Hide();
    gameCore.Destroy();
}
