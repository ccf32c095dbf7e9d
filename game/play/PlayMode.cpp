#include "game/play/PlayMode.h"

#include "game/levels/Level.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/MenuTransition.h"
#include "game/play/RaceResult.h"
#include "game/race/HUD.h"
#include "game/services/Audio.h"

#include <algorithm>

using namespace Engine;

void PlayMode::ShowOverlay() {
    // Who only looks on at several runs chooses whom he follows.
    if (isWatchingReplay())
        HUD::ShowSpectator(*this, !currentPlayer()->isPlayersOwn() && gameCore.players().size() > 1);
    else
        GameMode::ShowOverlay();
    Audio::instance().ChangeMusicPlaylist(Audio::PlayLists::RaceMusic, {.fadeTime = 0.5f});
}

void PlayMode::OnCrossedFinishLine(Player& player) {
    GameMode::OnCrossedFinishLine(player);
    if (&player != currentPlayer()) return;
    finishRaceRoutine = StartRoutine(DelayedFinishRace());
}

Routine PlayMode::DelayedFinishRace() {
    TakeMedal();
    co_await Until([this] { return isAtRest(); });
    HUD::Hide();
    gameCore.permissions.allowPlayerInput = false;
    if (auto& recording = currentPlayer()->recording)
        recording->FinalizeReplay(currentPlayer()->raceTime, true);
    shownResult = RaceResult::Open(*this);
}

bool PlayMode::isAtRest() const {
    return currentPlayer()->hasStopped() && !MenuTransition::isTransitioning();
}

void PlayMode::TakeMedal() const {
    using ZarvoNet::API::Qrux::LevelProgress;
    const LevelData& level = gameCore.level->levelData();
    if (!level.meta) return;
    int medal = static_cast<int>(LevelProgress::Gold);
    for (size_t i = 0; i < std::min<size_t>(level.replays.size(), 3); ++i)
        medal -= currentPlayer()->raceTime > level.replays[i]->header.finishTime;
    level.meta->progress = std::max(level.meta->progress, static_cast<LevelProgress>(medal));
}

UserTrackResult PlayMode::results() const {
    using Type = UserTrackResult::PlayerType;
    const Player& own = *currentPlayer();
    UserTrackResult result{{{Type::Player, own.raceTime, own.username, own.equipment()}}};
    for (const Player* player : ranking())
        if (player->replay)
            result.players.push_back(
                {Type::Replay, player->replay->header.finishTime, player->username, player->equipment()});
    return result;
}

void PlayMode::WatchReplay(std::shared_ptr<Replay> run) {
    Menu<>::Stash();
    currentPlayer()->PlayReplay(std::move(run));
    gameCore.permissions.allowPlayerInput = true;
    Restart();
}

// The race stands still behind the menu. The player's own one was over before he began to watch.
void PlayMode::FinishWatchReplay() {
    if (!isWatchingReplay()) return;
    if (!currentPlayer()->isPlayersOwn()) return ExitToMenu();  // he came to look on alone
    currentPlayer()->PlayReplay(nullptr);
    currentPlayer()->hasCrossedFinishLine = true;
    gameCore.permissions.allowPlayerInput = false;
    gameCore.isPaused = true;
    HUD::Hide();
    Menu<>::Unstash();
}

void PlayMode::OnRestart(float) {
    finishRaceRoutine.Stop();
    if (shownResult) shownResult->object().Remove();
    gameCore.permissions.allowPlayerInput = true;
}

void PlayMode::Unload() {
    Menu<>* menu = Menu<>::current();
    if (menu && !menu->isMenuStash() && !menu->endsRace())
        menu->Close();
    else
        GameMode::Unload();
}

void PlayMode::OnRemove() {
    if (shownResult) shownResult->object().Remove();
    GameMode::OnRemove();
}
