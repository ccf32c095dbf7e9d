/*
 * Loads a level with runs from a board and puts them on the track as replays, beside the player
 * or, when he only watches, without him. LoadGame stores both choices in the mode before it calls
 * LoadLevel, because AddRacers works from them. At the end StoreRun puts the player's own time on
 * the board of the same level.
 */
#include "game/play/PlayLeaderboardMode.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/ErrorUtil.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/levels/RunRules.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"

using namespace Engine;

ENGINE_TYPE(PlayLeaderboardMode)

Promise<> PlayLeaderboardMode::LoadGame(std::string levelId, bool isWatching, Runs runs) {
    const auto load = [=](Component&) -> Promise<> {
        auto& mode = Create<PlayLeaderboardMode>();
        mode.isWatching = isWatching;
        mode.runs = runs;
        return mode.LoadLevel(levelId);
    };
    return WayToRace::Enter([](LoadingScreen& cover) { cover.InitCareer({}, {}); }, load);
}

void PlayLeaderboardMode::AddRacers() {
    if (!isWatching) AddLocalPlayer(true);
    const RunRules rules(gameCore.level->levelData());
    for (const Run& run : runs) {
        if (!rules.Fits(*run.replay))
            throw Rejection(ErrorUtil::ForPlayer(Localisation::Text("Menus/Career/NoRun")));
        // The replay takes over the start line of this level before it becomes a racer.
        run.replay->startLinePosition = gameCore.level->levelData().startLinePosition();
        AddReplay(run.replay).username = run.username;
    }
    // Without a local player the first racer becomes the current one, so watching needs at least
    // one run.
    if (isWatching) SetCurrentPlayer(*gameCore.players().front());
}

void PlayLeaderboardMode::OnStartRace() {
    gameCore.level->levelData().meta->CountAttempt();
}

void PlayLeaderboardMode::StoreRun() {
    if (shouldAddHighscore())
        StoreTime({.highscore = {{currentPlayer()->raceTime}, gameCore.level->levelData().meta->id}});
}
