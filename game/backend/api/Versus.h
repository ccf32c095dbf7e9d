#pragma once

#include "game/backend/BotChallenge.h"
#include "game/backend/Challenge.h"
#include "game/backend/Servlet.h"
#include "game/backend/TrophyCount.h"
#include "game/backend/User.h"

#include <optional>

/// Operations for versus matches, in the order in which a match needs them. Two players race on one track,
/// each when he likes; one of them may be a bot. All dates are milliseconds since 1970 UTC.
namespace ZarvoNet::API::Qrux::Versus {

/// Tells the server which way of matching and starting this game knows.
inline constexpr int protocolVersion = 2;

// --- Finding an opponent

/// Looks for another player and a track. It is repeated until there are both, or until the server gives up.
struct MatchmakeChallenge : Servlet<MatchmakeChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/matchmakechallenge";
    struct Request {
        int requestCount = 1;
        int challengeSeconds = 0;
        int64_t initialRequestTime = 0;  ///< when the player began to look
        int version = protocolVersion;
        std::vector<std::string> lastPlayedTracks;  ///< not to be raced again so soon

        ENGINE_DESCRIBE(Request, (), requestCount, challengeSeconds, initialRequestTime, version,
                        lastPlayedTracks)
    };
    struct Response : ResponseBase {
        std::string opponentUserId;  ///< empty while there is none, as is the track
        std::string levelId;
        bool matchmakingTimedOut = false;  ///< nobody is there; look for a bot
        int opponentTrophyCount = 0;

        ENGINE_DESCRIBE(Response, (ResponseBase), opponentUserId, levelId, matchmakingTimedOut,
                        opponentTrophyCount)
    };
};

/// Looks for a bot and a track.
struct MatchmakeBotChallenge : Servlet<MatchmakeBotChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/matchmakebotchallenge";
    struct Request {
        int version = protocolVersion;
        std::vector<std::string> lastPlayedTracks;

        ENGINE_DESCRIBE(Request, (), version, lastPlayedTracks)
    };
    struct Response : ResponseBase {
        std::string opponentUserId;
        std::string levelId;
        int64_t botId = 0;  ///< 0 while there is none
        int opponentTrophyCount = 0;

        ENGINE_DESCRIBE(Response, (ResponseBase), opponentUserId, levelId, botId, opponentTrophyCount)
    };
};

/// Stops looking for an opponent.
struct CancelChallenge : Servlet<CancelChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/cancelchallenge";
};

// --- Racing

struct StartChallenge : Servlet<StartChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/startchallenge";
    struct Request {
        std::string opponentUserId;
        int version = protocolVersion;

        ENGINE_DESCRIBE(Request, (), opponentUserId, version)
    };
    struct Response : ResponseBase {
        std::optional<Challenge> challenge;  ///< none while the match is not ready, as the next one
        std::optional<Challenge> opponentChallenge;
        bool canceled = false;  ///< the opponent has left

        /// Older servers send challenges without an id while it is not.
        bool isReady() const { return challenge && opponentChallenge && !challenge->id.empty(); }

        ENGINE_DESCRIBE(Response, (ResponseBase), challenge, opponentChallenge, canceled)
    };
};

/// Starts a match against a bot, or gives the one that is under way.
struct StartBotChallenge : Servlet<StartBotChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/startbotchallenge";
    struct Request {
        int64_t botId = 0;
        int challengeSeconds = 0;
        int version = protocolVersion;

        ENGINE_DESCRIBE(Request, (), botId, challengeSeconds, version)
    };
    struct Response : ResponseBase {
        std::optional<Challenge> challenge;  ///< none when it is cancelled, as the next one
        std::optional<BotChallenge> botChallenge;
        bool canceled = false;  ///< the match no longer exists

        ENGINE_DESCRIBE(Response, (ResponseBase), challenge, botChallenge, canceled)
    };
};

/// Reports the player's best run. The server asks for the run itself only when it is better than the last
/// one.
struct UpdateChallenge : UploadServlet<UpdateChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/updatechallenge";
    static constexpr std::array<std::string_view, 1> requiredFiles{"blob"};
    struct Request : UploadRequest {
        std::string challengeId;
        std::optional<double> time;  ///< in seconds; none for a run that did not finish
        double distance = 0;         ///< in metres
        float secondsUsed = 0;
        bool isCheating = false;

        void SetChallenge(const Challenge& challenge) {
            challengeId = challenge.id;
            time = challenge.finishTime;
            distance = challenge.distance.value_or(0);
            secondsUsed = challenge.secondsUsed;
            isCheating = challenge.isCheating;
        }

        ENGINE_DESCRIBE(Request, (UploadRequest), challengeId, time, distance, secondsUsed, isCheating)
    };
    struct Response : UploadResponse {
        bool improvedScore = false;

        ENGINE_DESCRIBE(Response, (UploadResponse), improvedScore)
    };
};

/// Gives one side of a match as it stands, the player's or his opponent's.
struct PollChallenge : Servlet<PollChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/pollchallenge";
    struct Request {
        std::string challengeId;

        ENGINE_DESCRIBE(Request, (), challengeId)
    };
    struct Response : ResponseBase {
        Challenge challenge;

        ENGINE_DESCRIBE(Response, (ResponseBase), challenge)
    };
};

// --- The result

/// Ends the player's side of a match; before his time is up, that means giving up. It is repeated until his
/// challenge is Rewarded.
struct FinishChallenge : Servlet<FinishChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/finishchallenge";
    struct Request {
        std::string challengeId;
        std::string opponentChallengeId;

        ENGINE_DESCRIBE(Request, (), challengeId, opponentChallengeId)
    };
    struct Response : ResponseBase {
        Challenge myChallenge;
        Challenge opponentChallenge;
        int raceCount = 0;                    ///< matches that the player has ended so far
        int64_t secondsToFinishLastRace = 0;  ///< that the opponent still has
        int64_t timeoutDate = 0;              ///< when the match is decided without him

        ENGINE_DESCRIBE(Response, (ResponseBase), myChallenge, opponentChallenge, raceCount,
                        secondsToFinishLastRace, timeoutDate)
    };
};

/// Ends a match against a bot, whose last run counts.
struct FinishBotChallenge : Servlet<FinishBotChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/finishbotchallenge";
    struct Request {
        std::string challengeId;
        int64_t botId = 0;

        ENGINE_DESCRIBE(Request, (), challengeId, botId)
    };
    struct Response : ResponseBase {
        Challenge myChallenge;
        Challenge opponentChallenge;
        int myTierBeforeChallenge = 0;
        int raceCount = 0;

        ENGINE_DESCRIBE(Response, (ResponseBase), myChallenge, opponentChallenge, myTierBeforeChallenge,
                        raceCount)
    };
};

/// Ends a match of the tutorial, which the game itself has decided.
struct FinishOnboardingChallenge : Servlet<FinishOnboardingChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/finishonboardingchallenge";
    struct Request {
        int raceIndex = 0;  ///< matches that the player has ended before
        int result = 0;     ///< -1 won, 0 a draw, 1 lost

        ENGINE_DESCRIBE(Request, (), raceIndex, result)
    };
    struct Response : ResponseBase {
        Challenge myChallenge;
        Challenge opponentChallenge;
        int raceCount = 0;
        bool debugForceOnboarding = false;  ///< a developer wants to see the tutorial again

        ENGINE_DESCRIBE(Response, (ResponseBase), myChallenge, opponentChallenge, raceCount,
                        debugForceOnboarding)
    };
};

/// Forgets a match that is decided. It is repeated until the answer says so.
struct DeleteChallenge : Servlet<DeleteChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/deletechallenge";
    using Request = FinishChallenge::Request;
    struct Response : ResponseBase {
        bool isDeleted = false;

        ENGINE_DESCRIBE(Response, (ResponseBase), isDeleted)
    };
};

struct DeleteBotChallenge : Servlet<DeleteBotChallenge> {
    static constexpr std::string_view servletPath = "qrux/versus/deletebotchallenge";
    using Request = PollChallenge::Request;
    using Response = DeleteChallenge::Response;
};

// --- Trophies

struct GetTrophies : Servlet<GetTrophies> {
    static constexpr std::string_view servletPath = "qrux/versus/gettrophies";
    struct Response : ResponseBase {
        TrophyCount trophyCount;
        std::vector<int> tierTrophiesFloor;  ///< what each tier begins with, the first tier first

        ENGINE_DESCRIBE(Response, (ResponseBase), trophyCount, tierTrophiesFloor)
    };
};

/// A row of the leaderboard.
struct Score {
    int64_t rank = 0;  ///< from 1
    int trophies = 0;
    User user;

    ENGINE_DESCRIBE(Score, (), rank, trophies, user)
};

/// Gives a part of a tier's board: its top, or what lies around a number of trophies.
struct GetVersusLeaderboard : Servlet<GetVersusLeaderboard> {
    static constexpr std::string_view servletPath = "qrux/versus/getversusleaderboard";
    struct Request {
        int tier = 0;
        int trophies = -1;   ///< -1 for the top
        std::string userId;  ///< the player who asks; empty while nobody is signed in

        ENGINE_DESCRIBE(Request, (), tier, trophies, userId)
    };
    struct Response : ResponseBase {
        std::vector<Score> scores;
        std::optional<std::string> topCursor;
        std::optional<std::string> bottomCursor;

        ENGINE_DESCRIBE(Response, (ResponseBase), scores, topCursor, bottomCursor)
    };
};

}  // namespace ZarvoNet::API::Qrux::Versus
