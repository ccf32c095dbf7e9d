#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// A race in the level that the scene shows already, with as many computer drivers as developers want.
class BackgroundMode : public PlayMode {
public:
    static constexpr int mostRacers = 8;

    /// Rejected when the scene has no level.
    static Engine::Promise<> StartGame(LevelData level);
    /// The same in a scene of its own, with all drivers that there is room for.
    static Engine::Promise<> LoadGame(LevelData level);

    bool isOverAtFinish() const override { return false; }
    void AddRacers() override;

    ENGINE_DESCRIBE(BackgroundMode, (Engine::Component))
};
