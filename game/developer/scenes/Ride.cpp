/*
 * Turns the fields of the scene into level data for LoadLevel; one seed serves both the track
 * generator and the data, so equal fields ask for the same track.
 */
#include "game/developer/scenes/Ride.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/TrackGenerator.h"

using namespace Engine;

ENGINE_TYPE(Ride)

void Ride::OnFirstFrame() {
    LevelData data(std::make_shared<LevelMeta>());
    data.meta->environment = environment;
    data.meta->environmentVariation = variation;
    data.seed = seed;
    data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({.length = length, .laps = laps});
    LoadLevel(std::move(data));
}
