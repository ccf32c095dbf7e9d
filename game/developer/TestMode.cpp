#include "game/developer/TestMode.h"

#include "engine/core/Routine.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(TestMode)

Promise<> TestMode::LoadGame(LevelData level) {
    return Create<TestMode>().LoadLevel(std::move(level));
}

void TestMode::OnCrossedFinishLine(Player& player) {
    GameMode::OnCrossedFinishLine(player);
    if (&player != currentPlayer()) return;
    StartRoutine([](TestMode& mode) -> Routine {
        co_await Seconds(defaultWaitUntilFinishRace);
        mode.ExitToMenu();
    }(*this));
}

void TestMode::OnRestart(float) {
    StopRoutines();
}
