#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"

/// A race against the runs that are stored in a level. It counts for nothing and ends when the player has
/// come to rest.
class TestTrackMode : public GameMode {
public:
    static TestTrackMode& LoadGame(LevelData level, LevelEnvironmentType environment);

    PauseExitAction pauseExitAction() const override { return PauseExitAction::Exit; }
    bool hasPhysicalStartGate() const override { return true; }

    void OnCrossedFinishLine(Player& player) override;
    void OnRestart(float distanceTraveled) override;

    ENGINE_DESCRIBE(TestTrackMode, (Engine::Component))

private:
    void Begin();
    void HoldForAMoment();
};
