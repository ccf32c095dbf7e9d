#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// A race against the runs that are stored in a level, and computer drivers where they are too few. The first
/// throttle drops the gate.
class TrackRace : public PlayMode {
public:
    static constexpr int usualOpponents = 4;

    /// The promise is resolved when everybody stands behind the start line of the level.
    static Engine::Promise<> LoadGame(LevelData level, int opponents = usualOpponents);

    bool showPlayerNames() const override { return true; }
    /// After a level of the game comes the next one, after a generated one another.
    std::function<void()> nextRace() const override;

    void AddRacers() override;
    ENGINE_DESCRIBE(TrackRace, (Engine::Component))

private:
    int opponents = usualOpponents;
};
