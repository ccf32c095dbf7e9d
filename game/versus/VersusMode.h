#pragma once

#include "game/economy/records/Versus.h"
#include "game/levels/LevelManager.h"
#include "game/play/PlayMode.h"
#include "game/versus/VersusMatch.h"

class VersusEndRaceMenu;

/// A versus race: for some minutes the player tries as often as he can, and his best run counts. His opponent
/// does the same, and rides along as he rode his last good run.
///
/// Load the race, then begin the match in one of four ways.
class VersusMode : public PlayMode {
public:
    struct Opponent {
        std::string userId;
        std::string username;

        static std::string GetRandomName();
    };

    Opponent opponent;
    bool isOnboardingRace = false;  ///< the first match of all, with less time and without a pause
    Engine::Ref<VersusMatch> match;

    /// The match is the player's from now on, also when he never gets to the race.
    static void Remember(ZarvoNet::Qrux::UserData::Versus::Match match, const Opponent& opponent,
                         std::string levelId);

    /// Resolved when everybody stands behind the gate, where the player waits for the match. A failure has
    /// removed the mode.
    static Engine::Promise<Engine::Ref<VersusMode>> LoadGame(LevelManager::Meta levelMeta,
                                                             bool isOnboardingRace, Opponent opponent);

    void StartRace(const Challenge& challenge, const Challenge& opponentChallenge);
    void StartBotRace(const Challenge& challenge, const BotChallenge& botChallenge);
    void StartTutorialRace();
    /// Goes on with the match in the player's record, with the time that is left.
    void ResumeCurrentChallenge();

    double timeLeft() const { return match ? match->timeLeft() : 0; }
    /// Nobody can come back to his first match, so he stays until it is decided, unless nobody can tell him.
    bool canLeave() const { return !isOnboardingRace || !match->isConnected; }
    bool canWatchReplay() const { return bestRun != nullptr; }
    void WatchBestRun() { WatchReplay(bestRun); }

    bool showPlayerNames() const override { return true; }
    PauseExitAction pauseExitAction() const override {
        return isOnboardingRace ? PauseExitAction::None : PauseExitAction::Pause;
    }
    bool canRestart() const override { return timeLeft() > 0; }
    bool canRestartAfterFinishLine() const override { return false; }
    std::optional<float> challengeTimeLeft() const override { return static_cast<float>(timeLeft()); }
    std::string raceId() const override;

    void AddRacers() override;
    void OnReady() override;
    void OnStartRace() override;
    void BeforeRestart() override { KeepUnfinishedRun(); }
    void OnRestart(float distanceTraveled) override;
    void BookFinish() override {}
    void StoreRun() override;
    Engine::Routine DelayedFinishRace() override;
    void ExitToMenu() override;
    void OnRaceFrame() override;
    void OnQuit() override;

    /// Both names in an order that does not depend on who asks, nor on his language.
    static std::string MergeStringsInOrder(const std::string& a, const std::string& b);

    ENGINE_DESCRIBE(VersusMode, (Engine::Component))

private:
    void Begin(VersusMatch& begun);
    Engine::Routine CountDown();
    void StartClock() const;
    Engine::Promise<> PlayMatch();

    void ShowOpponent();
    Engine::Routine TellThatOpponentLeft();
    bool HasIdledAway();
    Engine::Routine TellThatTimeIsOver();
    void KeepUnfinishedRun();
    void EndRun();
    /// The clock begins anew when the player may ride.
    bool isTimeGiven() const;
    void TellEarlyExit() const;

    Engine::Ref<Player> ghost;
    Engine::Ref<VersusEndRaceMenu> endRaceMenu;  ///< while the player rests between two runs
    bool isResting = false;                      ///< between two runs, and after the last one
    std::shared_ptr<Replay> bestRun;             ///< to watch
    std::optional<double> shownOpponentTime;
    bool hasCountedDown = false;
    bool hasToldThatOpponentLeft = false;
    bool hasToldThatTimeIsOver = false;
    double secondsStanding = 0;  ///< on the track, after the time
};
