#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"
#include "game/race/GameModes.h"

class RaceResult;

/// A race against the runs that are stored in a level, and computer drivers where they are too few. The first
/// throttle drops the gate.
class TestMode : public GameMode {
public:
    static constexpr int usualOpponents = 4;

    /// Puts everybody behind the start line of a level.
    static TestMode& LoadGame(RaceLevel level, int opponents = usualOpponents);

    void OnStartRace() override;
    void OnCrossedFinishLine(Player& player) override;
    void OnRestart(float distanceTraveled) override;
    void OnRemove() override;

    ENGINE_DESCRIBE(TestMode, (Engine::Component))

private:
    void Begin(int opponents);
    Engine::Ref<RaceResult> result;
};
