/*
 * Starts a race on the level already in the scene; LoadGame first puts an environment there and
 * then takes the same path.
 */
#include "game/developer/BackgroundMode.h"

#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/race/FuzzyAI.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(BackgroundMode)

Promise<> BackgroundMode::StartGame(LevelData data) {
    Level* level = FindInScenes<Level>();
    if (!level) return Promise<>::Rejected("The scene has no level to race on");
    return Create<BackgroundMode>().RebuildLevel(*level, std::move(data));
}

Promise<> BackgroundMode::LoadGame(LevelData data) {
    debug().numberOfPlayers = mostRacers;
    LevelEnvironmentTypeMethods::LoadLevel(data.meta->environment)->Instantiate();
    return StartGame(std::move(data));
}

void BackgroundMode::AddRacers() {
    AddLocalPlayer(false);
    // The local player counts as one, so 4 asked for gives three AI drivers, and no number set
    // gives none.
    const int racers = std::min(debug().numberOfPlayers.value_or(0), mostRacers);
    for (int i = 1; i < racers; ++i) AddAI<FuzzyAI>();
}
