#include "game/race/GameMode.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/input/Keys.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDGameOpponentArrows.h"
#include "game/race/PausePopup.h"
#include "game/race/RaceCamera.h"
#include "game/simulation/PlayerPhysics.h"

#include <algorithm>

using namespace Engine;

void GameMode::SetCurrentPlayer(Player& player) {
    current = player;
    gameCore.raceCamera->currentPlayer = player;
}

int GameMode::localPlayerPosition() const {
    const auto found = std::ranges::find(ranking, current.get(), &Ref<Player>::get);
    return current && found != ranking.end() ? static_cast<int>(found - ranking.begin()) + 1 : 0;
}

Promise<> GameMode::LoadLevel(LevelData data, std::optional<LevelEnvironmentType> environment,
                              std::string_view variation) {
    return Prepare(gameCore.LoadLevel(std::move(data), environment, variation));
}

Promise<> GameMode::RebuildLevel(Level& level, LevelData data) {
    return Prepare(gameCore.RebuildLevel(level, std::move(data)));
}

Promise<> GameMode::Prepare(const Promise<>& built) {
    built.Fail(*this, [this](const Failure& failure) {
        Log::Error("The race cannot be loaded: " + failure.message);
        ExitToMenu();
    });
    return built.Then(*this,
                      [this] { gameCore.level->startLine().hasPhysicalStartGate = hasPhysicalStartGate(); });
}

Player& GameMode::AddLocalPlayer(bool shouldRecordReplay) {
    return AddPlayer(Player::InstantiateLocalPlayer(*gameCore.level, {}, shouldRecordReplay));
}

Player& GameMode::AddReplay(std::shared_ptr<Replay> replay) {
    return AddPlayer(Player::InstantiateReplay(*gameCore.level, std::move(replay)));
}

Player& GameMode::AddPlayer(Player& player) {
    // A middling bike, until there are parts to put one together.
    if (player.physics) player.physics->SetBikePartAttributes({0.5, 0.5, 0.5, 0.5, 0.5});
    gameCore.AddPlayer(player);
    ranking.emplace_back(player);
    return player;
}

void GameMode::RemovePlayer(Player& player) {
    std::erase(ranking, &player);
    gameCore.RemovePlayer(player);
}

void GameMode::OnFrame() {
    if (!isLoaded) return;
    constexpr double rankingInterval = 0.25;
    if (gameCore.hasRaceStarted) timeSinceRanking += Application::Current().clock.frameTime;
    if (timeSinceRanking > rankingInterval) Rank();
    if (HUD::isShowingGame() && current) UpdateHUD();
}

void GameMode::UpdateHUD() {
    HUDGame& hud = HUD::game();
    const int laps = gameCore.level->levelData().trackData.laps;
    const int total = static_cast<int>(ranking.size());
    hud.SetTime(current->raceTime);
    hud.SetLap(std::clamp(current->numCompletedLaps + 1, 1, laps), laps);
    hud.SetProgress(current->distanceTraveled() / gameCore.level->levelData().finishLinePosition());
    if (!gameCore.hasRaceStarted) hud.SetPosition(1, total);
    if (gameCore.hasRaceStarted && !current->hasCrossedFinishLine) {
        hud.SetPosition(localPlayerPosition(), total);
        if (total > 1) PointAtOpponent();
    } else {
        hud.opponentArrows->Hide();
    }
}

// At the one behind the leader, or at the leader, when he is out of sight.
void GameMode::PointAtOpponent() {
    HUDGameOpponentArrows& arrows = *HUD::game().opponentArrows;
    using Side = HUDGameOpponentArrows::ArrowSide;
    const RaceCamera& camera = *gameCore.raceCamera;
    const Vector3 own = current->centerOfMass();
    const bool isLeading = ranking.front() == current;
    const Player& other = isLeading ? *ranking[1] : *ranking.front();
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
    std::erase(ranking, nullptr);
    std::ranges::stable_sort(ranking, [](const Player* a, const Player* b) { return a->IsAheadOf(*b); });
}

void GameMode::OnFixedStep() {
    if (!isLoaded) return;
    if (script) FollowScript();
    gameCore.FixedTick();
    const bool wantsRestart = gameInput.restart(), wantsPause = gameInput.pause();
    gameInput.SetRestart(false);
    gameInput.SetPause(false);
    if (wantsRestart && mayRestart())
        Restart();
    else if (wantsPause && !isExiting)
        Pause();
}

bool GameMode::isOver() const {
    return isLoaded &&
           std::ranges::all_of(ranking, [](const Player* player) { return player->hasCrossedFinishLine; });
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
    return canRestart() && current && current->isStartGateOpen() &&
           (!current->hasCrossedFinishLine || canRestartAfterFinishLine());
}

void GameMode::Pause() {
    if (pauseExitAction() == PauseExitAction::Exit) ExitToMenu();
    if (pauseExitAction() == PauseExitAction::Pause && !pausePopup) pausePopup = PausePopup::Open(*this);
}

void GameMode::Restart() {
    const float distanceTraveled = current ? current->distanceTraveled() : 0;
    gameCore.Restart();
    gameCore.raceCamera->OnRestart();
    Rank();
    if (HUD::isShowingGame()) HUD::ShowGame(*this);
    OnRestart(distanceTraveled);
}

void GameMode::OnCrossedFinishLine(Player& player) {
    if (&player != current) return;
    Rank();
    if (!HUD::isShowingGame()) return;
    HUDGame& hud = HUD::game();
    hud.SetPosition(localPlayerPosition(), static_cast<int>(ranking.size()));
    hud.SetPauseButtonEnabled(false);
    hud.SetRestartButtonEnabled(false);
}

void GameMode::ExitToMenu() {
    isExiting = true;
    if (pausePopup) pausePopup->object().RemoveNow();
    object().Remove();
    Application::Current().Quit();
}

void GameMode::OnRemove() {
    HUD::Hide();
    gameCore.Destroy();
}
