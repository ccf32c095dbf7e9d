#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// A race against the runs that are stored in a level. It counts for nothing and ends when the player has
/// come to rest.
class TestTrackMode : public PlayMode {
public:
    // With an equipment for this race alone, or what the player has.

    /// From a menu, behind a loading screen. When it fails the player learns why, and is back in the menu.
    static Engine::Promise<> StartGame(std::shared_ptr<LevelMeta> level, Equipment equipment);
    /// The same on a track of the career, in what the player wears and rides.
    static Engine::Promise<> StartCareerTrack(const std::string& trackId);
    static Engine::Promise<> LoadGame(LevelData level, std::optional<Equipment> equipment = std::nullopt);

    PauseExitAction pauseExitAction() const override { return PauseExitAction::Exit; }
    bool hasPhysicalStartGate() const override { return true; }

    void AddRacers() override;
    void OnReady() override;
    Engine::Routine DelayedFinishRace() override;

    ENGINE_DESCRIBE(TestTrackMode, (Engine::Component))

private:
    Engine::Routine WaitForGateDrop();

    Engine::RunningRoutine waitForGateDropRoutine;
};
