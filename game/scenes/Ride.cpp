/*
 * Generates a track from seed, length and laps, loads it and adds one local player; isLoaded
 * becomes true when that player is the current one.
 */
#include "game/scenes/Ride.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "game/levels/Level.h"
#include "game/levels/TrackGenerator.h"

using namespace Engine;

ENGINE_TYPE(Ride)

void Ride::OnFirstFrame() {
    LevelData data;
    data.seed = seed;
    data.trackData = TrackGenerator(static_cast<uint64_t>(seed)).Generate({.length = length, .laps = laps});
    LoadLevel(std::move(data), environment, variation).Done(*this, [this] {
        SetCurrentPlayer(AddLocalPlayer(false));
        isLoaded = true;
    });
}
