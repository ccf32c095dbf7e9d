#pragma once

#include "engine/core/Component.h"
#include "game/backend/TimedRequest.h"
#include "game/backend/api/Versus.h"
#include "game/play/ChallengeClock.h"
#include "game/simulation/Replay.h"

#include <memory>
#include <string>

/// A versus match between the player's device and the server: it sends his best run, brings those of his
/// opponent, and has the server decide when his time is up. It knows nothing of the race itself.
///
/// However late, wrong or lost the answers are, Play ends once.
class VersusMatch : public Engine::Component {
public:
    using Run = std::shared_ptr<Replay>;
    using Result = ZarvoNet::API::Qrux::Versus::FinishChallenge::Response;

    // In seconds. The other player waits for both, and not much longer.
    static constexpr double longestLoading = 20;  ///< of the race; what is more comes off its time
    static constexpr double longestLastRun = 90;  ///< after the time of the match

    /// The match in the player's record, with the time that is left. It lives on the object.
    static VersusMatch& FromRecord(Engine::SceneObject& object);

    // Both sides as they stand. The player's own record knows them too.
    Challenge challenge, opponentChallenge;
    ChallengeClock clock;
    float startLinePosition = 0;  ///< of the level, in metres
    bool isResumed = false;       ///< it began in an earlier run of the game
    bool isRiding = false;        ///< the player is on the track; his last run may end after his time
    /// He looks on from the menus: nobody needs the opponent's runs, and as soon as he has won he may know
    /// it.
    bool isAway = false;
    /// He rides on another device of his. Who only looks on here leaves the end of the match to that one, as
    /// long as its last run can take.
    bool isRiddenElsewhere = false;
    int raceCount = 0;        ///< of the player, when the match is decided
    bool hasGivenUp = false;  ///< he does not want to go on; that costs trophies
    bool isConnected = true;  ///< the last run and the last question for the result were answered
    /// The opponent does not want to go on: whoever reaches the finish now has won.
    bool hasOpponentGivenUp = false;
    Run opponentRun;  ///< the newest one, until somebody takes it
    /// Seconds that the opponent has for his last run, when the match waits for him.
    std::optional<double> opponentSecondsLeft() const;
    /// Seconds for which the player may begin another run; none when he has won already.
    double timeLeft() const { return hasWon() ? 0 : clock.left(); }

    /// Resolved when the match is decided and both sides are final. Rejected when the server does not know it
    /// any more.
    Engine::Promise<> Play();
    /// Takes a run of the player. Only his best finished one counts, or until there is one the farthest.
    void TakeRun(const Replay& run);

protected:
    /// Brings the opponent's runs until the match is decided.
    virtual Engine::Promise<> FollowOpponent() = 0;
    /// Asks for the result once. It counts when the player's side is Rewarded.
    virtual Engine::Promise<ZarvoNet::Outcome<Result>> AskForResult() = 0;
    virtual bool sendsRuns() const { return true; }

    /// Tries some times; then there is none.
    Engine::Promise<Run> FetchRun(std::string blobKey);
    void Show(const Run& run, const std::string& blobKey);
    void TellRecord() const;

    bool isDecided = false;
    std::string shownBlobKey;  ///< of the opponent's latest run

private:
    Engine::Promise<> SendRuns();
    Engine::Promise<> FindUnsentRun();
    Engine::Promise<ZarvoNet::Outcome<Engine::Nothing>> Send(std::string run);
    Engine::Promise<> WaitForOtherDevice();
    bool hasWon() const;
    bool isOver() const;
    Engine::Promise<> Decide();

    std::string unsentRun;  ///< is in a file, too, for whoever goes on with the match
    bool isSending = false;
    std::optional<double> opponentDeadline;  ///< on the clock's real time
};

/// Against another player, who races at the same time.
class PlayerMatch : public VersusMatch {
protected:
    Engine::Promise<> FollowOpponent() override;
    Engine::Promise<ZarvoNet::Outcome<Result>> AskForResult() override;
};

/// Against stored runs, which appear as if somebody rode them just now. Who resumes the match finds the last
/// one.
class BotMatch : public VersusMatch {
public:
    BotChallenge bot;

protected:
    Engine::Promise<> FollowOpponent() override;
    Engine::Promise<ZarvoNet::Outcome<Result>> AskForResult() override;
};

/// The first match of all, against the runs of its level. The server only counts it.
class LessonMatch : public VersusMatch {
public:
    std::vector<Run> runs;  ///< at least two; the second one comes first

protected:
    Engine::Promise<> FollowOpponent() override;
    Engine::Promise<ZarvoNet::Outcome<Result>> AskForResult() override;
    bool sendsRuns() const override { return false; }
};
