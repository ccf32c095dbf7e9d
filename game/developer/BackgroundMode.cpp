#include "game/developer/BackgroundMode.h"

#include "engine/data/Type.h"
#include "game/levels/Level.h"
#include "game/race/FuzzyAI.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(BackgroundMode)

Promise<> BackgroundMode::StartGame(LevelData data) {
    Level* level = FindInScenes<Level>();
    if (!level) return Promise<>::Rejected("The scene has no level to race on");
    return Create<BackgroundMode>().RebuildLevel(*level, std::move(data));
}

void BackgroundMode::AddRacers() {
    AddLocalPlayer(false);
    const int racers = std::min(debug().numberOfPlayers.value_or(0), mostRacers);
    for (int i = 1; i < racers; ++i)  // equal ones would ride as one
        static_cast<FuzzyAI&>(*AddAI<FuzzyAI>().playerAI).skill = 1 - 0.1 * i;
}
