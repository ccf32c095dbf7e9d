#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"
#include "game/simulation/InputScript.h"

class RaceResult;

/// A race on a generated track against computer drivers. The first throttle drops the gate.
class TestMode : public GameMode {
public:
    static constexpr int usualOpponents = 4;

    /// Makes a track from a seed, in one of the environments, and puts everybody behind its start line.
    static TestMode& LoadGame(int seed, int opponents = usualOpponents);
    /// The same on a given level.
    static TestMode& LoadGame(LevelData level, LevelEnvironmentType environment,
                              int opponents = usualOpponents);

    /// Rides in the player's place, from the step in which the race is ready.
    std::optional<InputScript> script;

    /// Everybody is in the finish.
    bool isOver() const;

    void OnStartRace() override;
    void OnCrossedFinishLine(Player& player) override;
    void OnRestart(float distanceTraveled) override;
    /// There are no menus yet: ends the program.
    void ExitToMenu() override;
    void OnFixedStep() override;
    void OnRemove() override;

    ENGINE_DESCRIBE(TestMode, (Engine::Component))

private:
    void Begin(int opponents);
    void FollowScript();

    int step = 0;  ///< of the script
    Engine::Ref<RaceResult> result;
};
