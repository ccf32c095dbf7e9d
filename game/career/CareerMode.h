#pragma once

#include "game/economy/Reward.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/levels/LevelManager.h"
#include "game/play/PlayMode.h"

class CareerOverlay;
class EndRaceMenu;
class TrackChallenge;

/// A race of the career: against the ghosts of a track, or against the boss of its zone alone.
///
/// What it pays is booked and saved in the moment in which the player is through the finish. The menu that
/// follows lets him go on when his run is stored, too.
class CareerMode : public PlayMode {
public:
    using Replays = std::vector<std::shared_ptr<Replay>>;
    using ProgressionResult = ZarvoNet::Qrux::UserData::PlayerProgression::ProgressionResult;

    struct Payment {
        Reward reward;
        ProgressionResult xpProgress;
    };
    /// What came of a race.
    struct Outcome {
        UserTrackResult results;  ///< the fastest first
        int placement = 0;        ///< 0 for the first
        Payment payment;
        std::vector<const TrackChallenge*> challenges;  ///< those completed in this race
    };

    LevelManager::Meta levelMeta;
    bool isBoss = false;
    bool isOnboarding = false;  ///< a race of the tutorial: the opponents look plain
    int currentPlayingZoneNumber = 1;
    int zoneTrackNumber = 1;
    Engine::Ref<CareerOverlay> overlay;
    Engine::Ref<EndRaceMenu> endRaceMenu;

    /// Resolved when everybody stands behind the gate. A failure has removed the mode.
    static Engine::Promise<> LoadGame(LevelManager::Meta levelMeta, bool isOnboarding);

    /// With the player.
    static int numberOfPlayers();
    /// The board of the runs that are slower than those of the track.
    static std::string GetSlowBoardId(const std::string& levelId) { return "slow|" + levelId; }
    /// Runs of others that are a little slower than a time. Those that cannot be read are left out.
    static Engine::Promise<Replays> DownloadReplays(Engine::Component& listener, std::string levelId,
                                                    int numReplays, double slowestTime);
    /// Takes the result of a race into the player's career, and pays him. Places count from 0, tracks too.
    static Payment CompleteTrack(int zoneNumber, int trackIndex, bool won, int placement);
    /// Pays who has no account for the places whose prizes he lacks: some games ended before they were saved.
    static void PayMissedPrizes();

    GameModeType gameModeType() const override { return GameModeType::Career; }
    bool showPlayerNames() const override { return true; }
    std::string menuTerm() const override;
    bool canRestartAfterFinishLine() const override { return false; }
    bool hasPhysicalStartGate() const override { return true; }
    std::string raceId() const override;
    std::unique_ptr<TrickWatcher> MakeTrickWatcher(const Player& player) const override;

    void AddRacers() override;
    void OnReady() override;
    void OnStartRace() override;
    void OnRaceFrame() override;
    void OnHalt(PausePopup& popup) override;
    void OnCrossedFinishLine(Player& player) override;
    void BookFinish() override;
    void StoreRun() override;
    Engine::Routine DelayedFinishRace() override;
    void BeforeRestart() override;
    void OnRestart(float distanceTraveled) override;
    void FinishWatchReplay() override;
    void ExitToMenu() override;
    void OnLeaveRace() override;
    ENGINE_DESCRIBE(CareerMode, (Engine::Component))

private:
    Engine::Promise<> Load();
    Engine::Promise<> FindOpponents(const LevelData& level);
    Engine::Routine WaitForGateDrop(bool isFirstStart);
    void TellTrackEvent(std::string_view name) const;

    std::vector<const TrackChallenge*> TellMissions(float bestGhostTime, bool won) const;
    void PayChallenges(const std::vector<const TrackChallenge*>& completed) const;

    Replays opponents;
    Outcome outcome;                       ///< of the last finish
    std::vector<Engine::Promise<>> saves;  ///< of what it brought
    double lastTimer = 0;                  ///< seconds for which the player has been far behind all others
};
