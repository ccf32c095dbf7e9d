/*
 * A mode for runs from a leaderboard, built on PlayMode. The flag isWatching decides in the
 * overridden hooks whether PlayMode's course is followed or the player merely looks on.
 */
#pragma once

#include "engine/data/Describe.h"
#include "game/race/PlayMode.h"

/// Runs from a board: the player races against them, or only looks on.
class PlayLeaderboardMode : public PlayMode {
public:
    using Replays = std::vector<std::shared_ptr<Replay>>;

    // Must be settled before the level loads, since it decides who is put on the track.
    bool isWatching = false;

    static Engine::Promise<> LoadGame(std::string levelId, bool isWatching, Replays replays);

    GameModeType gameModeType() const override { return GameModeType::Leaderboard; }
    bool showPlayerNames() const override { return true; }

    void AddRacers() override;
    void ShowOverlay() override;
    void OnStartRace() override;
    void OnCrossedFinishLine(Player& player) override;
    void OnFrame() override;

    ENGINE_DESCRIBE(PlayLeaderboardMode, (Engine::Component))

private:
    Engine::Routine WatchingEnded();

    Replays replays;
};
