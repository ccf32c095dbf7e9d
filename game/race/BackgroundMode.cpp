/*
 * Starts a race inside the level that the scene already holds. StartGame returns the mode at once;
 * the racers, the restart and the HUD follow when RebuildLevel is done, and isLoaded is set last.
 */
#include "game/race/BackgroundMode.h"

#include "engine/core/Scene.h"
#include "engine/data/Type.h"
#include "game/levels/Level.h"
#include "game/race/FuzzyAI.h"
#include "game/race/HUD.h"

#include <algorithm>
#include <stdexcept>

using namespace Engine;

ENGINE_TYPE(BackgroundMode)

BackgroundMode& BackgroundMode::StartGame(LevelData data, int racers) {
    Level* level = FindInScenes<Level>();
    if (!level) throw std::runtime_error("The scene has no level to race on");
    auto& mode = SceneObject::Create("BackgroundMode").Add<BackgroundMode>();
    mode.RebuildLevel(*level, std::move(data)).Done(mode, [&mode, racers] {
        mode.SetCurrentPlayer(mode.AddLocalPlayer(false));
        // The player is one of the racers: 4 gives three computer drivers with skills 0.9, 0.8 and
        // 0.7.
        for (int i = 1; i < std::min(racers, mostRacers); ++i)  // equal ones would ride as one
            static_cast<FuzzyAI&>(*mode.AddAI<FuzzyAI>().playerAI).skill = 1 - 0.1 * i;
        mode.gameCore.Restart();
        HUD::ShowGame(mode);
        mode.isLoaded = true;
    });
    return mode;
}
