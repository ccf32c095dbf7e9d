/*
 * Creates the mode and loads the level into it; after the finish it waits a set time.
 */
#include "game/developer/TestMode.h"

#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(TestMode)

Promise<> TestMode::LoadGame(LevelData level) {
    return Create<TestMode>().LoadLevel(std::move(level));
}

Routine TestMode::DelayedFinishRace() {
    co_await Seconds(defaultWaitUntilFinishRace);
    ExitToMenu();
}
