#include "game/race/GameMode.h"

#include "engine/core/PerRun.h"
#include "engine/input/Keys.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Stats.h"
#include "game/career/MissionWatcher.h"
#include "game/economy/RandomProfileGenerator.h"
#include "game/foundation/News.h"
#include "game/foundation/ScreenTimeoutUtil.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/levels/LevelManager.h"
#include "game/levels/StartLine.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Menu.h"
#include "game/menus/TopBar.h"
#include "game/missions/MissionManager.h"
#include "game/play/PausePopup.h"
#include "game/race/BikeOverride.h"
#include "game/race/FpsCounter.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDGameOpponentArrows.h"
#include "game/race/HUDSpectator.h"
#include "game/race/RaceCamera.h"
#include "game/services/Audio.h"
#include "game/services/GameABTests.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>
#include <utility>

using namespace Engine;
using ZarvoNet::Qrux::UserData::Stats;

GameMode::DebugSettings& GameMode::debug() {
    static PerRun<DebugSettings> settings;
    return *settings;
}

std::string GameMode::levelSettingsPrefix() {
    std::string prefix = GameABTests::global.replaySettingsPrefix.Get();
    if (!prefix.empty() && !prefix.ends_with('_')) prefix += '_';
    return prefix;
}

// --- The way into a race

Promise<> GameMode::LoadLevel(std::string levelId) {
    return Prepare(LevelManager::LoadLevelData(*this, levelId).Then(*this, [this](const LevelData& data) {
        return gameCore.LoadLevel(data);
    }));
}

Promise<> GameMode::LoadLevel(LevelData data) {
    return Prepare(gameCore.LoadLevel(std::move(data)));
}

Promise<> GameMode::RebuildLevel(Level& level, LevelData data) {
    ClearPlayers();
    return Prepare(gameCore.RebuildLevel(level, std::move(data)));
}

Promise<> GameMode::Prepare(Promise<> built) {
    try {
        co_await built;
        gameCore.level->startLine().hasPhysicalStartGate = hasPhysicalStartGate();
        AddRacers();
        std::vector<Promise<>> looks;
        for (const Player* player : gameCore.players()) looks.push_back(player->looks());
        co_await All(looks);
        NameRacers();
        ShowNames();
        gameCore.Restart();
        gameCore.raceCamera->Settle();
        Rank();
        ShowOverlay();
        TellNews(RaceNews::Moment::Ready);
        ZarvoNet::GlobalSettings::Current().isSyncingAllowed = false;
        gameCore.isLoaded = true;
        if (isWatchingReplay()) StartRoutine(StartWatching());
    } catch (...) {
        object().Remove();
        throw;
    }
}

void GameMode::NameRacers() const {
    const auto isNameless = [](const Player* player) { return player->username.empty(); };
    if (std::ranges::none_of(gameCore.players(), isNameless)) return;
    RandomProfileGenerator generator;
    for (Player* player : gameCore.players())
        if (isNameless(player)) player->username = generator.NextName();
    generator.Save();
}

void GameMode::ShowNames() const {
    if (!showPlayerNames() || debug().hidePlayerNames) return;
    // Those who wait side by side would hide each other's names, so they hang like the steps of a stair.
    constexpr float step = 0.34f;  // metres
    float height = 0;
    for (const Player* player : gameCore.players()) {
        player->graphics->nickCanvas->Init(player->username, player->isPlayersOwn());
        player->graphics->nickCanvas->raisedBy = height;
        height += step;
    }
}

void GameMode::ShowOverlay() {
    HUD::ShowGame(*this);
}

// --- The racers

void GameMode::SetCurrentPlayer(Player& player) {
    current = player;
    gameCore.raceCamera->currentPlayer = player;
    if (isCareer())
        trickWatcher = std::make_unique<MissionWatcher>(player);
    else
        trickWatcher = std::make_unique<TrickWatcher>();
    trickDetector.emplace(*trickWatcher);
}

int GameMode::PlaceOf(const Player* player) const {
    const auto found = std::ranges::find(order, player, &Ref<Player>::get);
    return player && found != order.end() ? static_cast<int>(found - order.begin()) + 1 : 0;
}

Player& GameMode::AddLocalPlayer(bool shouldRecordReplay, bool shouldForceDefaultBike) {
    Equipment worn = equipment.value_or(ownEquipment());
    const auto& meta = gameCore.level->levelData().meta;
    const int tier = meta ? meta->targetBikeTier : 1;
    if (shouldForceDefaultBike && (!worn.hasValidBike() || worn.bike.tier() != tier))
        worn.bike = Equipment::Bike::CreateRandom(tier, true);
    return AddLocalPlayerWithEquipment(worn, shouldRecordReplay);
}

Player& GameMode::AddLocalPlayerWithEquipment(const Equipment& worn, bool shouldRecordReplay) {
    Player& player = AddPlayer(Player::InstantiateLocalPlayer(*gameCore.level, worn, shouldRecordReplay));
    SetCurrentPlayer(player);
    player.onCrash.Add(*this, [this] { TellNews(RaceNews::Moment::Crash); });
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
    std::erase(order, &player);
    gameCore.RemovePlayer(player);
}

void GameMode::ClearPlayers() {
    while (!gameCore.players().empty()) RemovePlayer(*gameCore.players().back());
}

void GameMode::OnFrame() {
    if (!gameCore.isLoaded) return;
    constexpr double rankingInterval = 0.25;
    if (gameCore.hasRaceStarted) timeSinceRanking += Application::Current().clock.frameTime;
    if (timeSinceRanking > rankingInterval) Rank();
    if (HUD::isShowingSpectator()) UpdateSpectator();
    if (!current) return;
    if (HUD::isShowingGame()) UpdateHUD();
    if (gameCore.hasRaceStarted && !gameCore.isPaused && !isWatchingReplay())
        trickDetector->CheckForTricks(*current->physics, current->snapshot,
                                      static_cast<float>(Application::Current().clock.frameTime));
}

void GameMode::UpdateHUD() {
    HUDGame& hud = HUD::game();
    // An opponent who is hidden is no opponent.
    const bool hasOpponent = order.size() > 1 && order[0]->isShown() && order[1]->isShown();
    const int total = hasOpponent ? static_cast<int>(order.size()) : 1;
    Follow(*current, hud);
    if (!gameCore.hasRaceStarted) hud.SetPosition(1, total);
    if (gameCore.hasRaceStarted && !current->hasCrossedFinishLine) {
        hud.SetPosition(localPlayerPosition(), total);
        if (hasOpponent) PointAtOpponent();
    } else {
        hud.opponentArrows->Hide();
    }
    HelpWithGrip();
}

// Who leans forward takes the load off the driven wheel, and may stand on a slope for ever.
void GameMode::HelpWithGrip() {
    constexpr double patience = 3;  // seconds
    constexpr float crawl = 9;      // metres in that time
    const PlayerSnapshot& own = current->snapshot;
    const bool tries =
        gameCore.hasRaceStarted && !own.isCrashing && own.input.throttle && own.input.leanRight;
    const float way = current->distanceTraveled();
    if (!tries || way > stuckAt + crawl) {
        stuckAt = way;
        timeStuck = 0;
    }
    timeStuck += Application::Current().clock.frameTime;
    HUD::game().gripHint->SetActive(timeStuck > patience);
}

void GameMode::UpdateSpectator() const {
    const auto* watched = dynamic_cast<const Player*>(gameCore.raceCamera->watched());
    if (!watched) return;
    HUDSpectator& hud = HUD::spectator();
    const int total = static_cast<int>(order.size());
    hud.SetPosition(gameCore.hasRaceStarted ? PlaceOf(watched) : total, total);
    Follow(*watched, hud);
}

void GameMode::Follow(const Player& player, HUDStrip& strip) const {
    const LevelData& level = gameCore.level->levelData();
    const int laps = level.trackData.laps;
    strip.SetTime(player.raceTime);
    strip.SetLap(std::clamp(player.numCompletedLaps + 1, 1, laps), laps);
    strip.SetProgress(player.distanceTraveled() / level.finishLinePosition());
}

// At the one behind the leader, or at the leader, when he is out of sight.
void GameMode::PointAtOpponent() {
    HUDGameOpponentArrows& arrows = *HUD::game().opponentArrows;
    using Side = HUDGameOpponentArrows::ArrowSide;
    const RaceCamera& camera = *gameCore.raceCamera;
    const Vector3 own = current->centerOfMass();
    const bool isLeading = order.front() == current;
    const Player& other = isLeading ? *order[1] : *order.front();
    Vector3 target = other.centerOfMass();
    if (!isLeading && other.hasCrossedFinishLine)
        target.x = gameCore.level->levelData().finishLineWorldPosition();
    const auto centre = camera.ViewCenterInWorld(own.z);
    if (!centre || camera.IsInsideViewfrustum(target)) return arrows.Hide();
    arrows.SetLeadArrows(isLeading ? Side::Left : Side::Right, static_cast<int>(target.x - own.x),
                         Vector2(target - *centre));
}

void GameMode::Rank() {
    timeSinceRanking = 0;
    order = gameCore.players();
    std::ranges::stable_sort(order, [](const Player* a, const Player* b) { return a->IsAheadOf(*b); });
}

void GameMode::OnFixedStep() {
    if (!gameCore.isLoaded) return;
    if (script) FollowScript();
    gameCore.FixedTick();
    const bool wantsRestart = gameInput.restart(), wantsPause = gameInput.pause();
    gameInput.SetRestart(false);
    gameInput.SetPause(false);
    if (wantsRestart && mayRestart())
        Restart();
    else if (wantsPause && !isExiting)
        isWatchingReplay() ? FinishWatchReplay() : Pause();
}

bool GameMode::isOver() const {
    return gameCore.isLoaded && std::ranges::all_of(gameCore.players(), [](const Player* player) {
               return player->hasCrossedFinishLine;
           });
}

bool GameMode::shouldAddHighscore() const {
    constexpr float longest = 600;  // seconds
    return debug().winRaceTime <= 0 && debug().earlyFinishLinePosition < 1 && !BikeOverride::Current().isOn &&
           ZarvoNet::GlobalSettings::Current().isLoggedIn() && current && current->recording &&
           current->raceTime > 0 && current->raceTime <= longest;
}

void GameMode::FollowScript() {
    const PhysicsInput& wanted = script->At(step++);
    const auto hold = [](Key key, bool isHeld) { isHeld ? Keys::Press(key) : Keys::Release(key); };
    hold(Key::Up, wanted.throttle || wanted.go);
    hold(Key::Down, wanted.brake);
    hold(Key::Left, wanted.leanLeft);
    hold(Key::Right, wanted.leanRight);
}

bool GameMode::mayRestart() const {
    if (isWatchingReplay()) return true;
    return canRestart() && current && current->isStartGateOpen() &&
           (!current->hasCrossedFinishLine || canRestartAfterFinishLine());
}

void GameMode::Pause() {
    if (pauseExitAction() == PauseExitAction::Exit) ExitToMenu();
    if (pauseExitAction() == PauseExitAction::Pause && !pausePopup) {
        pausePopup = PausePopup::Open();
        pausePopup->Init(*this);
    }
}

void GameMode::Restart() {
    const float distanceTraveled = current ? current->distanceTraveled() : 0;
    endOfWatching.Stop();
    if (!isWatchingReplay()) CountAttempt();
    gameCore.Restart();
    gameCore.raceCamera->OnRestart();
    Rank();
    ShowNames();
    ShowOverlay();
    isWatchingReplay() ? gameCore.StartRace() : OnRestart(distanceTraveled);
    TellNews(RaceNews::Moment::Restart);
    TellNews(RaceNews::Moment::Ready);
}

void GameMode::CountAttempt() {
    TellAbort();
    if (!current) return;
    trickDetector->Reset();
    ++UserDataManager::Get<Stats>().data.totalAttempts;
    if (!current->hasCrossedFinishLine) CountRide();
}

void GameMode::TellAbort() const {
    if (isCareer()) MissionManager::OnRaceEvent({.kind = MissionEvent::Kind::AbortCurrentRace});
}

void GameMode::CountRide() const {
    Stats& stats = UserDataManager::Get<Stats>().data;
    stats.timePlayed += static_cast<double>(current->raceTime);
    stats.distanceTraveled += static_cast<double>(current->distanceTraveled());
}

void GameMode::TellNews(RaceNews::Moment moment) {
    if (!isWatchingReplay()) News<RaceNews>()({*this, moment});
}

void GameMode::TellStart() {
    constexpr double nameTime = 1.5;  // seconds
    for (const Player* player : gameCore.players()) player->graphics->nickCanvas->Hide(nameTime);
    if (isWatchingReplay()) return;
    OnStartRace();
    TellNews(RaceNews::Moment::Start);
}

void GameMode::TellFinish(Player& player) {
    if (!isWatchingReplay()) {
        OnCrossedFinishLine(player);
        if (&player == current) TellNews(RaceNews::Moment::Finish);
        return;
    }
    if (&player == current) endOfWatching = StartRoutine(DelayedFinishWatchReplay());
}

// There is nobody at the gate whose throttle drops it.
Routine GameMode::StartWatching() {
    co_await Until([] { return !LoadingScreen::instance().object().isActive(); });
    gameCore.StartRace();
}

Routine GameMode::DelayedFinishWatchReplay() {
    co_await Seconds(defaultWaitUntilFinishRace);
    if (isWatchingReplay()) FinishWatchReplay();
}

void GameMode::OnCrossedFinishLine(Player& player) {
    if (&player != current) return;
    Rank();
    CountRide();
    if (HUD::isShowingGame()) ShowFinish(HUD::game());
    UserDataManager::Get<Stats>().Save();
}

void GameMode::ShowFinish(HUDGame& hud) const {
    if (hud.fpsCounter->averageFps > 0)
        UserDataManager::Get<Stats>().data.averageFps = static_cast<double>(hud.fpsCounter->averageFps);
    hud.SetPosition(localPlayerPosition(), static_cast<int>(order.size()));
    hud.SetPauseButtonEnabled(false);
    hud.SetRestartButtonEnabled(false);
}

// --- The way out

void GameMode::ExitToMenu() {
    if (std::exchange(isExiting, true)) return;
    if (!Menu<>::current()) {
        Unload();
        return Application::Current().Quit();
    }
    LoadingScreen::Open().InitStandard().onFadeInComplete = [mode = Ref(*this)] {
        if (mode) mode->Unload();
        Audio::instance().ChangeMusicPlaylist(Audio::PlayLists::MenuMusic, {.fadeTime = 0.5f});
        Menu<>::Unstash([] { LoadingScreen::instance().Close(); });
    };
}

Promise<> GameMode::ExitToNewGameMode() {
    isExiting = true;
    const Deferred<> left;
    LoadingScreen::Open().InitStandard().onFadeInComplete = [mode = Ref(*this), left] {
        if (mode) mode->object().RemoveNow();
        Menu<>::Unstash([left] { left.Resolve(); });
    };
    return left.promise();
}

void GameMode::OnShow() {
    if (TopBar::instance()) TopBar::SetActive(false);
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::Never);
}

void GameMode::OnHide() {
    ScreenTimeoutUtil::SetScreenTimeout(ScreenTimeout::NotInGame);
}

void GameMode::OnPause(bool isPaused) {
    if (isPaused && UnsyncedTrackStats::isDirty()) UnsyncedTrackStats::Save();
}

void GameMode::OnRemove() {
    TellNews(RaceNews::Moment::Leave);
    TellAbort();
    // So that who has built the track sees how often others ride it. While the game ends nothing is sent any
    // more, and they wait for the next race there.
    const auto meta = gameCore.level ? gameCore.level->levelData().meta : nullptr;
    if (meta && ZarvoNet::GlobalSettings::Current().isLoggedIn() && !Application::Current().isQuitting())
        UnsyncedTrackStats::UploadAttempts(meta->id);
    if (pausePopup) pausePopup->canvas->object().RemoveNow();
    HUD::Hide();
    if (TopBar::instance()) TopBar::SetActive(true);
    gameCore.Destroy();
    ZarvoNet::GlobalSettings::Current().isSyncingAllowed = true;
}
