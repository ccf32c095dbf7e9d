#include "game/tracks/UserTrackMode.h"

#include "engine/data/Type.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/levels/Level.h"
#include "game/menus/LoadingScreen.h"
#include "game/play/WayToRace.h"
#include "game/race/HUD.h"
#include "game/race/HUDGame.h"

using namespace Engine;

ENGINE_TYPE(UserTrackMode)

Promise<> UserTrackMode::StartRace(LevelManager::Meta meta) {
    return WayToRace::Enter([meta](LoadingScreen& cover) { cover.InitCareer({}, meta->name); },
                            [meta] { return LoadGame(meta->id); });
}

Promise<> UserTrackMode::LoadGame(std::string levelId) {
    return Create<UserTrackMode>().LoadLevel(std::move(levelId));
}

void UserTrackMode::AddRacers() {
    AddLocalPlayer(true);
    const auto& runs = gameCore.level->levelData().replays;
    for (size_t i = 0; i < std::min(runs.size(), mostGhosts); ++i) AddReplay(runs[i]);
}

void UserTrackMode::OnCrossedFinishLine(Player& player) {
    if (&player != currentPlayer()) return;
    Rank();
    HUD::game().SetPosition(localPlayerPosition(), static_cast<int>(ranking().size()));
    HUD::game().ShowFinishHint(true);
}

void UserTrackMode::OnStartRace() {
    const auto& meta = gameCore.level->levelData().meta;
    ++meta->playerAttempts;
    ++meta->globalAttempts;
    UnsyncedTrackStats::IncrementAttempts(meta->id);
}
