/*
 * Runs a race against the replays stored in a level. StartCareerTrack fetches the data of a track
 * and passes it to StartGame, which loads behind a cover, while LoadGame loads directly; both set
 * the equipment before LoadLevel.
 */
#include "game/developer/TestTrackMode.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/backend/UserDataManager.h"
#include "game/levels/Level.h"
#include "game/levels/LevelManager.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"
#include "game/race/RaceCamera.h"

using namespace Engine;

ENGINE_TYPE(TestTrackMode)

Promise<> TestTrackMode::StartGame(std::shared_ptr<LevelMeta> level, Equipment equipment) {
    // Captures copies, so the load does not depend on the arguments still being there when it
    // runs.
    const auto load = [=](Component&) -> Promise<> {
        auto& mode = Create<TestTrackMode>();
        mode.equipment = equipment;
        return mode.LoadLevel(level->id);
    };
    return WayToRace::Enter([level](LoadingScreen& cover) { cover.InitCareer("TestMode", level->name); },
                            load);
}

Promise<> TestTrackMode::StartCareerTrack(const std::string& trackId) {
    Component& helper = Application::Current().helper();
    return LevelManager::LoadLevelMeta(helper, trackId).Then(helper, [](const LevelManager::Meta& meta) {
        return StartGame(meta, UserDataManager::Get<Equipment>().data);
    });
}

Promise<> TestTrackMode::LoadGame(LevelData level, std::optional<Equipment> equipment) {
    auto& mode = Create<TestTrackMode>();
    mode.equipment = equipment;
    return mode.LoadLevel(std::move(level));
}

void TestTrackMode::AddRacers() {
    // Someone who only watches gets no rider, and the camera follows the race instead.
    if (!debug().watchRace) AddLocalPlayer(true);
    for (const auto& run : gameCore.level->levelData().replays) AddReplay(run);
    if (debug().watchRace) gameCore.raceCamera->SetMode(RaceCamera::Mode::SpectatePlayer);
}

void TestTrackMode::OnReady() {
    // Stops an earlier wait, so that two of them do not set the throttle permission in turn.
    waitForGateDropRoutine.Stop();
    waitForGateDropRoutine = StartRoutine(WaitForGateDrop());
}

// A thumb that is just leaving the throttle does not start the next race.
Routine TestTrackMode::WaitForGateDrop() {
    gameCore.permissions.allowPlayerToThrottle = false;
    co_await Seconds(0.25);
    // With no player to open the throttle, the race starts by itself, 1.25 seconds after the
    // routine began.
    if (debug().watchRace) {
        co_await Seconds(1);
        gameCore.StartRace();
        co_return;
    }
    gameCore.permissions.allowPlayerToThrottle = true;
}

Routine TestTrackMode::DelayedFinishRace() {
    co_await Until([this] { return isAtRest(); });
    ExitToMenu();
}
