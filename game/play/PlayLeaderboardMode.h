#pragma once

#include "engine/data/Describe.h"
#include "game/play/PlayMode.h"

/// Runs from a board: the player races against them, or only looks on. His own time counts on that board,
/// too.
class PlayLeaderboardMode : public PlayMode {
public:
    struct Run {
        std::string username;
        std::shared_ptr<Replay> replay;
    };
    using Runs = std::vector<Run>;

    /// From a menu; see WayToRace.
    static Engine::Promise<> LoadGame(std::string levelId, bool isWatching, Runs runs);

    GameModeType gameModeType() const override { return GameModeType::Leaderboard; }
    bool showPlayerNames() const override { return true; }
    std::string menuTerm() const override { return "Menus/Career/Map"; }
    // As in the races where the times of the others come from.
    bool hasPhysicalStartGate() const override { return true; }
    bool canRestartAfterFinishLine() const override { return false; }

    void AddRacers() override;
    void OnStartRace() override;
    void StoreRun() override;

    ENGINE_DESCRIBE(PlayLeaderboardMode, (Engine::Component))

private:
    Runs runs;
    bool isWatching = false;  ///< the player does not race himself
};
