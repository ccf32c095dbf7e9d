#pragma once

#include "engine/data/Describe.h"
#include "game/editor/IEditMode.h"
#include "game/editor/TestRide.h"
#include "game/play/PlayMode.h"

namespace LevelEditor {

/// The player tries the track that he edits. He begins behind the gate, at a place that he has chosen, or at
/// a moment of an earlier ride; a restart brings him back there. His last ride is kept for the board, and so
/// is each to the finish.
class EditorTestMode : public PlayMode, public IEditMode {
public:
    Engine::Promise<> OnEnter() override;
    void OnLeave() override;

    PauseExitAction pauseExitAction() const override { return PauseExitAction::Exit; }
    std::string menuTerm() const override { return "HUD/Leave"; }
    bool isOverAtFinish() const override { return false; }
    void AddRacers() override { AddLocalPlayer(true); }
    void OnReady() override;
    void OnRaceStep() override;
    void OnStartRace() override;
    void BeforeRestart() override;
    void ExitToMenu() override;

    ENGINE_DESCRIBE(EditorTestMode, (Engine::Component))

protected:
    bool hasRaceMusic() const override { return false; }

private:
    void KeepRide();
    void PlaceRacer();
    void PutOnTrack(Player& player) const;
    void Resume(Player& player);
    Engine::Routine HoldThrottle();

    RideStart start;
    float startTime = 0;            ///< of the race clock
    float startX = 0;               ///< metres from the start line
    PlayerPhysicsStatePool states;  ///< of this ride
    Engine::RunningRoutine heldThrottle;
};

}  // namespace LevelEditor
