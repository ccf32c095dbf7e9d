#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"

/// A race on a generated track in the level that the scene shows already, with computer drivers if there are
/// to be any.
class BackgroundMode : public GameMode {
public:
    static constexpr int mostRacers = 8;

    /// Raises std::runtime_error when the scene has no level.
    static BackgroundMode& StartGame(LevelData level, int racers = 1);

    ENGINE_DESCRIBE(BackgroundMode, (Engine::Component))
};
