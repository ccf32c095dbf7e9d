/*
 * Races against recorded runs or plays them back for a spectator. LoadGame creates the mode and
 * stores the choice and the runs in it, and the hooks consult them once the level loads. A
 * spectator gets no rider of his own, starts the race by touch and is led back to the menu after a
 * finish.
 */
#include "game/race/PlayLeaderboardMode.h"

#include "engine/data/Type.h"
#include "engine/input/Touches.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/LoadingScreen.h"
#include "game/race/HUD.h"
#include "game/race/RaceCamera.h"
#include "game/race/WayToRace.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(PlayLeaderboardMode)

Promise<> PlayLeaderboardMode::LoadGame(std::string levelId, bool isWatching, Replays replays) {
    // Copies its captures, so it stays valid if it is called after LoadGame has returned.
    const auto load = [=]() -> Promise<> {
        auto& mode = Create<PlayLeaderboardMode>();
        // Set before LoadLevel, because AddRacers and ShowOverlay depend on both fields.
        mode.isWatching = isWatching;
        mode.replays = replays;
        return mode.LoadLevel(levelId);
    };
    return WayToRace::Enter([](LoadingScreen& cover) { cover.InitCareer({}, {}); }, load);
}

void PlayLeaderboardMode::AddRacers() {
    if (!isWatching) AddLocalPlayer(true);
    for (const auto& run : replays) AddReplay(run);
    gameCore.raceCamera->SetMode(isWatching ? RaceCamera::Mode::SpectatePlayer : RaceCamera::Mode::Player);
}

void PlayLeaderboardMode::ShowOverlay() {
    if (isWatching)
        HUD::ShowSpectator(*this, replays.size() > 1);
    else
        PlayMode::ShowOverlay();
}

void PlayLeaderboardMode::OnStartRace() {
    // Looking on is no attempt, so no counter may rise.
    if (isWatching) return;
    LevelMeta& meta = *gameCore.level->levelData().meta;
    ++meta.playerAttempts;
    ++meta.globalAttempts;
    UnsyncedTrackStats::IncrementAttempts(meta.id);
}

// Who watches begins it by a touch anywhere but on a button.
void PlayLeaderboardMode::OnFrame() {
    PlayMode::OnFrame();
    // PlayMode's own frame has run by now. The last condition keeps later touches from starting
    // the race again.
    if (!isWatching || !gameCore.isLoaded || gameCore.hasRaceStarted) return;
    const bool isTouched = std::ranges::any_of(Touches::all(), [](const Touch& touch) {
        return !EventSystem::Current().isOverInterface(touch.finger);
    });
    if (isTouched) gameCore.StartRace();
}

void PlayLeaderboardMode::OnCrossedFinishLine(Player& player) {
    if (isWatching)
        StartRoutine(WatchingEnded());
    else
        PlayMode::OnCrossedFinishLine(player);
}

Routine PlayLeaderboardMode::WatchingEnded() {
    // Leaves the finish in view for a while before the menu comes.
    co_await Seconds(defaultWaitUntilFinishRace);
    ExitToMenu();
}
