/*
 * Starts a race on a published track and fills it with the player and the builder's ghosts.
 * StartRace passes only the level's id on to LoadGame.
 */
#include "game/tracks/UserTrackMode.h"

#include "engine/data/Type.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"

using namespace Engine;

ENGINE_TYPE(UserTrackMode)

Promise<> UserTrackMode::StartRace(LevelManager::Meta meta) {
    // Both functions hold their own copy of the meta pointer, so they do not depend on the caller.
    return WayToRace::Enter([meta](LoadingScreen& cover) { cover.InitCareer({}, meta->name); },
                            [meta](Component&) { return LoadGame(meta->id); });
}

Promise<> UserTrackMode::LoadGame(std::string levelId) {
    return Create<UserTrackMode>().LoadLevel(std::move(levelId));
}

void UserTrackMode::AddRacers() {
    AddLocalPlayer(true);
    const LevelData& level = gameCore.level->levelData();
    // Five replays give three ghosts, two give two.
    for (size_t i = 0; i < std::min(level.replays.size(), mostGhosts); ++i)
        AddReplay(level.replays[i]).username = level.meta->creatorName;  // he rode them all
}

void UserTrackMode::OnStartRace() {
    gameCore.level->levelData().meta->CountAttempt();
}
