#include "game/scenes/Ride.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "game/levels/Level.h"
#include "game/levels/LevelEffects.h"
#include "game/levels/TrackGenerator.h"
#include "game/simulation/Chronos.h"
#include "game/simulation/Player.h"
#include "game/simulation/PlayerInput.h"
#include "game/simulation/PlayerPhysics.h"
#include "game/simulation/RaceCamera.h"

using namespace Engine;

ENGINE_TYPE(Ride)

void Ride::OnFirstFrame() {
    LevelData data;
    data.seed = seed;
    data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({.length = length, .laps = laps});
    gameCore.LoadLevel(std::move(data), environment)
        .Done(*this, [this] { Begin(); })
        .Fail(*this, [](const Failure& failure) { Log::Error(failure.message); });
}

void Ride::Begin() {
    gameCore.level->object().Find<LevelEffects>()->SetVariation(variation);
    Player& player = Player::InstantiateLocalPlayer(*gameCore.level, {}, false);
    player.physics->SetBikePartAttributes({0.5, 0.5, 0.5, 0.5, 0.5});
    gameCore.AddPlayer(player);
    gameCore.raceCamera->currentPlayer = player;
}

void Ride::OnFixedStep() {
    Chronos::UpdateTime();
    gameCore.FixedTick();
    if (gameInput.restart() && gameCore.hasRaceStarted) {
        gameCore.Restart();
        gameCore.raceCamera->OnRestart();
    }
    if (gameInput.pause()) gameCore.SetPaused(true);
    gameInput.SetRestart(false);
    gameInput.SetPause(false);
}

void Ride::OnFrame() {
    if (Application::Current().clock.timeScale > 0) return;
    if (PlayerInput::Current().throttle.isPressed()) gameCore.SetPaused(false);
    if (Keys::wentDown(Key::Escape)) Application::Current().Quit();
}
