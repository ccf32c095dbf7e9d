/*
 * Races the local player against a ghost for each replay in the level, without a result at the
 * end. Begin runs once the level has loaded; the throttle is locked for a quarter of a second
 * there and after each restart. When the current player has crossed the finish, a routine waits
 * until he stands still and then exits to the menu.
 */
#include "game/race/TestTrackMode.h"

#include "engine/core/Routine.h"
#include "engine/data/Type.h"
#include "game/graphics/NickCanvas.h"
#include "game/graphics/PlayerGraphics.h"
#include "game/levels/Level.h"
#include "game/race/HUD.h"

using namespace Engine;

ENGINE_TYPE(TestTrackMode)

TestTrackMode& TestTrackMode::LoadGame(LevelData level, LevelEnvironmentType environment) {
    auto& mode = SceneObject::Create("TestTrackMode").Add<TestTrackMode>();
    mode.LoadLevel(std::move(level), environment).Done(mode, [&mode] { mode.Begin(); });
    return mode;
}

void TestTrackMode::Begin() {
    SetCurrentPlayer(AddLocalPlayer(true));
    int number = 0;
    for (const auto& replay : gameCore.level->levelData().replays) {
        const Player& ghost = AddReplay(replay);
        ghost.graphics->nickCanvas->Init("Ghost " + std::to_string(++number), false);
    }
    gameCore.Restart();
    HUD::ShowGame(*this);
    HoldForAMoment();
    isLoaded = true;
}

// Who still holds the throttle does not start the next race with it.
void TestTrackMode::HoldForAMoment() {
    gameCore.permissions.allowPlayerToThrottle = false;
    StartRoutine([](TestTrackMode& mode) -> Routine {
        co_await Seconds(0.25);
        mode.gameCore.permissions.allowPlayerToThrottle = true;
    }(*this));
}

void TestTrackMode::OnRestart(float) {
    // Stopping comes first: it ends a pending exit to the menu and an earlier hold. Done after
    // HoldForAMoment, it would end the new hold too and leave the throttle locked.
    StopRoutines();
    HoldForAMoment();
}

void TestTrackMode::OnCrossedFinishLine(Player& player) {
    GameMode::OnCrossedFinishLine(player);
    if (&player != currentPlayer()) return;
    StartRoutine([](TestTrackMode& mode) -> Routine {
        co_await Until([&mode] { return mode.currentPlayer()->hasStopped(); });
        mode.ExitToMenu();
    }(*this));
}
