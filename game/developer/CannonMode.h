#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// Shoots the rider from a cannon. The first throttle picks the angle, the second the power.
class CannonMode : public PlayMode {
public:
    enum class State { PickAngle, PickPower, Flying };

    static Engine::Promise<> LoadGame(LevelData level);
    /// From the menus to a level of the server's or the game's.
    static Engine::Promise<> LoadGame(const std::string& levelId);

    /// The track that is made for it.
    static LevelData GenerateLevel();

    State state = State::PickAngle;
    float angle = 0;  ///< degrees above the ground
    float power = 0;

    PauseExitAction pauseExitAction() const override;
    void AddRacers() override { SetCurrentPlayer(AddDummyPlayer(true)); }
    void OnReady() override;
    void OnRaceFrame() override;
    void BookFinish() override {}  // nobody has ridden
    Engine::Routine DelayedFinishRace() override;

    ENGINE_DESCRIBE(CannonMode, (Engine::Component))

private:
    void Aim(float length) const;
    void Launch();
    void CheckFinish();

    float progress = 0;  ///< of what is being picked
    bool wasHeld = false;
};
