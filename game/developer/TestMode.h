#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"

/// The player alone on a track. The first throttle drops the gate, and soon after the finish the race is
/// left.
class TestMode : public GameMode {
public:
    static Engine::Promise<> LoadGame(LevelData level);

    void AddRacers() override { AddLocalPlayer(true); }
    void OnCrossedFinishLine(Player& player) override;
    void OnRestart(float distanceTraveled) override;

    ENGINE_DESCRIBE(TestMode, (Engine::Component))
};
