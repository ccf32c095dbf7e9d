#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// The player alone on a track. The first throttle drops the gate, and soon after the finish the race is
/// left.
class TestMode : public PlayMode {
public:
    static Engine::Promise<> LoadGame(LevelData level);

    void AddRacers() override { AddLocalPlayer(true); }
    Engine::Routine DelayedFinishRace() override;

    ENGINE_DESCRIBE(TestMode, (Engine::Component))
};
