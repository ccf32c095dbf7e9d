#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/Servlet.h"

#include <optional>

/// Operations for tournaments, where all players race at the same time: they wait in a queue until there are
/// enough of them for a game.
namespace ZarvoNet::API::Tournament {

/// Joins the queue of a tournament.
struct SignUp : Servlet<SignUp> {
    static constexpr std::string_view servletPath = "qrux/tournament/signup";
    struct Request {
        std::string tournamentId;
        std::vector<std::string> memberIds;  ///< of a team; everybody signs up himself, but for moderators
        std::string userId;                  ///< empty for the player who asks

        ENGINE_DESCRIBE(Request, (), tournamentId, memberIds, userId)
    };
};

/// Tells how the player's tournament stands. Whoever waits asks every few seconds, else he loses his place.
struct AreWeThereYet : Servlet<AreWeThereYet> {
    static constexpr std::string_view servletPath = "qrux/tournament/arewethereyet";
    enum class Status {
        Idle,       ///< he has not signed up
        Cancelled,  ///< he was silent for too long
        Queued,
        InGame,  ///< until he has reported his result
        Error
    };
    BOOST_DESCRIBE_NESTED_ENUM(Status, Idle, Cancelled, Queued, InGame, Error)

    /// The ids and the players are those of the game that he is in.
    struct Response : ResponseBase {
        struct Player {
            std::string userId;
            std::string username;
            int rating = 0;

            ENGINE_DESCRIBE(Player, (), userId, username, rating)
        };

        Status status{};
        std::string gameId;
        std::string levelId;
        std::vector<Player> players;
        int64_t playersInQueue = 0;

        ENGINE_DESCRIBE(Response, (ResponseBase), status, gameId, levelId, players, playersInQueue)
    };
};

/// Reports how a game has ended. Of the results the player's own counts; the others report theirs.
struct ReportResults : Servlet<ReportResults> {
    static constexpr std::string_view servletPath = "qrux/tournament/reportresults";
    struct PlayerResult {
        std::string userId;
        std::optional<float> time;     ///< in seconds; none for who has not reached the finish
        float distance = 0;            ///< in metres
        bool calculateRating = false;  ///< the answer shall tell his rating

        ENGINE_DESCRIBE(PlayerResult, (), userId, time, distance, calculateRating)
    };
    struct PlayerRating {
        int oldRating = 0;
        int newRating = 0;  ///< as far as results are known
        int ratingAdjustment = 0;

        ENGINE_DESCRIBE(PlayerRating, (), oldRating, newRating, ratingAdjustment)
    };
    struct Request {
        std::string gameId;
        std::vector<PlayerResult> results;

        ENGINE_DESCRIBE(Request, (), gameId, results)
    };
    struct Response : ResponseBase {
        Engine::OrderedMap<std::string, PlayerRating> playerRatings;  ///< by the player's id

        ENGINE_DESCRIBE(Response, (ResponseBase), playerRatings)
    };
};

/// Tells the rank that the player's rating gives him, and how far he is on the way to the next one.
struct GetRating : Servlet<GetRating> {
    static constexpr std::string_view servletPath = "qrux/tournament/getrating";
    struct Response : ResponseBase {
        int rank = 0;  ///< from 1, the lowest
        int pips = 0;
        int maxPips = 0;  ///< that a rank takes

        ENGINE_DESCRIBE(Response, (ResponseBase), rank, pips, maxPips)
    };
};

/// Leaves the queue, or gives up the game.
struct Leave : Servlet<Leave> {
    static constexpr std::string_view servletPath = "qrux/tournament/leave";
};

/// For moderators: begins a game with those who wait, however few they are.
struct DebugLaunch : Servlet<DebugLaunch> {
    static constexpr std::string_view servletPath = "qrux/tournament/debuglaunch";
};

}  // namespace ZarvoNet::API::Tournament
