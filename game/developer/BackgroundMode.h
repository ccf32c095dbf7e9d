#pragma once

#include "engine/data/Describe.h"
#include "game/race/GameMode.h"

/// A race in the level that the scene shows already, with as many computer drivers as developers want.
class BackgroundMode : public GameMode {
public:
    static constexpr int mostRacers = 8;

    /// Rejected when the scene has no level.
    static Engine::Promise<> StartGame(LevelData level);

    void AddRacers() override;

    ENGINE_DESCRIBE(BackgroundMode, (Engine::Component))
};
