/*
 * Runs one race on a built level: it ties together the racers, clock, camera, sound and the mode's
 * input, and advances them in one fixed order per step. The level is built first, then racers are
 * added, then Restart puts them at the gate; GameMode sets isLoaded when that is done, and until
 * then no step moves anything. The first throttle that is allowed, or a direct call of StartRace,
 * opens the gate and sets the clock back.
 */
#include "game/race/GameCore.h"

#include "engine/core/Clock.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/StartLine.h"
#include "game/race/GameMode.h"
#include "game/race/Player.h"
#include "game/race/PlayerInput.h"
#include "game/race/RaceAudio.h"
#include "game/race/RaceButtonHandler.h"
#include "game/race/RaceCamera.h"

using namespace Engine;

GameCore::GameCore(GameMode& mode) : gameMode(mode) {
    gameMode.gameInput.permissions = &permissions;
}

Promise<> GameCore::LoadLevel(LevelData data) {
    const auto own = data.meta ? data.meta->environment : LevelMeta().environment;
    const auto environment = GameMode::debug().environment.value_or(own);
    SceneObject& place = LevelEnvironmentTypeMethods::LoadLevel(environment)->Instantiate(&gameMode.object());
    return RebuildLevel(*place.Find<Level>(), std::move(data));
}

Promise<> GameCore::RebuildLevel(Level& standingLevel, LevelData data) {
    // Stays false until GameMode::Prepare has placed the racers, so FixedTick moves nothing while
    // the level is built over several frames.
    isLoaded = false;
    level = standingLevel;
    audio = gameMode.object().FindOrAdd<RaceAudio>();
    audio->race = this;
    if (!raceCamera)
        raceCamera =
            Resources::Load<Template>("Level/RaceCamera")->Instantiate(&level->object()).Find<RaceCamera>();
    const Promise<> built = level->Build(std::move(data));
    built.Fail(gameMode, [this](const Failure&) { Destroy(); });
    return built;
}

void GameCore::AddPlayer(Player& player) {
    racers.emplace_back(player);
    player.gameCore = this;
    raceCamera->Track(player);
    level->startLine().AddPlayer(player.object());
}

void GameCore::RemovePlayer(Player& player) {
    // Without a level there is neither a gate nor a camera that has to let go of him.
    if (level) {
        raceCamera->Untrack(player);
        level->startLine().RemovePlayer(player.object(), !hasRaceStarted);
    }
    std::erase(racers, &player);
    player.object().RemoveNow();
}

void GameCore::StartRace() {
    hasRaceStarted = true;
    level->startLine().Open(true);
    raceClock.Reset();
    gameMode.TellStart();
}

void GameCore::Restart() {
    permissions.allowPlayerToThrottle = true;
    hasRaceStarted = isPaused = false;
    raceClock.Reset();
    for (Player* player : racers) player->Restart();
    level->startLine().Restart();
    gameMode.BeginRide();
}

void GameCore::FixedTick() {
    // Stands before the return below, so a pause halts the pausable time but not this one.
    if (hasRaceStarted) raceClock.UpdateUnstoppableTime();
    if (!isLoaded || isPaused) return;
    if (hasRaceStarted) raceClock.IncreasePausableTime(Clock::fixedStepFloat);
    level->startLine().FixedTick();
    UpdateInput();
    // Who hears of a crash or a finish may remove racers, or the whole race.
    for (Player* player : std::vector(racers))
        if (player) player->FixedTick();
    if (!isLoaded) return;
    const bool canStart = permissions.allowPlayerInput && permissions.allowPlayerToThrottle;
    // Asked after the racers have moved: they meet the open gate in the next step, which also adds
    // the first fixed step to the pausable time.
    if (!hasRaceStarted && canStart && gameMode.gameInput.startRace()) StartRace();
    audio->FixedTick();
    if (raceCamera) raceCamera->FixedTick();
}

void GameCore::UpdateInput() {
    GameInput& input = gameMode.gameInput;
    // Must come first, since UpdateBoundInput joins the keys to what is already pressed; without
    // it a released key would stay down.
    input.ClearRaceButtons();
    if (gameMode.raceButtons) {
        if (permissions.allowPlayerInput)
            gameMode.raceButtons->UpdateInput(input);
        else
            gameMode.raceButtons->SetAllButtonsNormalColor();
    }
    input.UpdateBoundInput(Service<PlayerInput>());
}

void GameCore::Destroy() {
    isLoaded = hasRaceStarted = false;
    racers.clear();
    if (level) level->object().RemoveNow();
}
