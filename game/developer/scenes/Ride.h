#pragma once

#include "engine/data/Describe.h"
#include "game/levels/LevelEnvironmentType.h"
#include "game/play/PlayMode.h"

/// The player alone on a generated track: the place to feel how a bike rides.
class Ride : public PlayMode {
public:
    LevelEnvironmentType environment = LevelEnvironmentType::Quarry;
    std::string variation;  ///< of its light
    int seed = 1;           ///< of the track and of what stands beside it
    float length = 300;     ///< of a lap, in metres
    int laps = 2;

    void OnFirstFrame() override;
    void AddRacers() override { AddLocalPlayer(false); }
    bool isOverAtFinish() const override { return false; }

    ENGINE_DESCRIBE(Ride, (Engine::Component), environment, variation, seed, length, laps)

protected:
    void ShowOverlay() override {}
    bool hasRaceMusic() const override { return false; }
};
