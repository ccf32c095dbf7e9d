#pragma once

#include "engine/data/Describe.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/race/GameMode.h"

/// The player alone on a generated track: the place to feel how a bike rides.
class Ride : public GameMode {
public:
    LevelEnvironmentType environment = LevelEnvironmentType::Quarry;
    std::string variation;  ///< of its light
    int seed = 1;           ///< of the track and of what stands beside it
    float length = 300;     ///< of a lap, in metres
    int laps = 2;

    void OnFirstFrame() override;
    void AddRacers() override { AddLocalPlayer(false); }
    void OnPauseWanted() override;

    ENGINE_DESCRIBE(Ride, (Engine::Component), environment, variation, seed, length, laps)

protected:
    void ShowOverlay() override {}
};
