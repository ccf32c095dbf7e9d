#include "game/race/GameMode.h"

#include "engine/core/Application.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"
#include "game/menus/PausePopup.h"
#include "game/simulation/Chronos.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/RaceCamera.h"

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

Promise<> GameMode::LoadLevel(LevelData data, std::optional<LevelEnvironmentType> environment) {
    return gameCore.LoadLevel(std::move(data), environment).Then(*this, [this] {
        gameCore.level->startLine().hasPhysicalStartGate = hasPhysicalStartGate();
    });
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
    if (!isLoaded || !gameCore.hasRaceStarted) return;
    constexpr double rankingInterval = 0.25;
    timeSinceRanking += Application::Current().clock.frameTime;
    if (timeSinceRanking > rankingInterval) Rank();
}

void GameMode::Rank() {
    timeSinceRanking = 0;
    std::erase(ranking, nullptr);
    std::ranges::stable_sort(ranking, [](const Player* a, const Player* b) { return a->IsAheadOf(*b); });
}

void GameMode::OnFixedStep() {
    if (!isLoaded) return;
    Chronos::UpdateTime();
    gameCore.FixedTick();
    const bool wantsRestart = gameInput.restart(), wantsPause = gameInput.pause();
    gameInput.SetRestart(false);
    gameInput.SetPause(false);
    if (wantsRestart && mayRestart())
        Restart();
    else if (wantsPause && !isExiting)
        Pause();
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
    OnRestart(distanceTraveled);
}

void GameMode::OnCrossedFinishLine(Player& player) {
    if (&player == current) Rank();
}

void GameMode::ExitToMenu() {
    isExiting = true;
    if (pausePopup) pausePopup->object().RemoveNow();
    object().Remove();
}

void GameMode::OnRemove() {
    gameCore.Destroy();
}
