#pragma once

#include "game/backend/BoardRank.h"
#include "game/backend/LeaderboardScore.h"
#include "game/backend/Servlet.h"

#include <optional>

/// Operations for boards of race times, in seconds. The board of a track has the track's id; behind it may
/// stand "|" and a nation, and "|" and a region of it.
namespace ZarvoNet::API::Qrux {

/// Stores a time with its run. The server asks for the run only when it wants the time.
struct SetHighscore : UploadServlet<SetHighscore> {
    static constexpr std::string_view servletPath = "qrux/sethighscore";
    static constexpr std::array<std::string_view, 1> requiredFiles{"blob"};
    struct Request : UploadRequest {
        std::vector<std::string> boardIds;
        std::optional<std::vector<bool>> rankedBoards;
        std::optional<std::vector<std::string>> overallIds;     ///< boards for the sum of several tracks
        std::optional<std::vector<std::string>> overallSumIds;  ///< the boards of those tracks
        double time = 0;
        bool overwriteSlowerScore = true;   ///< take the place of a slower time
        bool overwriteFasterScore = false;  ///< take the place of a faster time

        ENGINE_DESCRIBE(Request, (UploadRequest), boardIds, rankedBoards, overallIds, overallSumIds, time,
                        overwriteSlowerScore, overwriteFasterScore)
    };
    struct Response : UploadResponse {
        std::optional<double> bestTime;  ///< the player's time on the first board

        ENGINE_DESCRIBE(Response, (UploadResponse), bestTime)
    };
};

/// Downloads the run that belongs to a player's time.
struct GetHighscoreBlob : DownloadServlet<GetHighscoreBlob> {
    static constexpr std::string_view servletPath = "qrux/gethighscoreblob";
    struct Request {
        std::string boardId;
        std::string userId;

        ENGINE_DESCRIBE(Request, (), boardId, userId)
    };
};

/// Finds runs of other players to race against: for each given time the next slower or the next faster one.
struct GetHighscoresByTime : Servlet<GetHighscoresByTime> {
    static constexpr std::string_view servletPath = "qrux/gethighscoresbytime";
    struct Score {
        std::string blobKey;  ///< of the run, for GetBlob
        std::string userId;
        double time = 0;

        ENGINE_DESCRIBE(Score, (), blobKey, userId, time)
    };
    struct Request {
        std::string boardId;
        std::optional<std::vector<double>> slowerThanTimes;
        std::optional<std::vector<double>> fasterThanTimes;

        ENGINE_DESCRIBE(Request, (), boardId, slowerThanTimes, fasterThanTimes)
    };
    struct Response : ResponseBase {
        std::vector<Score> scores;

        ENGINE_DESCRIBE(Response, (ResponseBase), scores)
    };
};

/// Gives a part of a board, fastest first: its top, or what lies around the player's own time.
struct GetLeaderboard : Servlet<GetLeaderboard> {
    static constexpr std::string_view servletPath = "qrux/getleaderboard";
    struct Request {
        std::string boardId;
        bool aroundMyTime = false;
        double myTime = 0;
        int pageSize = 25;

        ENGINE_DESCRIBE(Request, (), boardId, aroundMyTime, myTime, pageSize)
    };
    struct Response : ResponseBase {
        std::vector<LeaderboardScore> highscores;
        std::optional<std::string> topCursor;
        std::optional<std::string> bottomCursor;

        ENGINE_DESCRIBE(Response, (ResponseBase), highscores, topCursor, bottomCursor)
    };
};

/// Tells the player's place on several boards, in the order of the request.
struct GetLeaderboardRank : Servlet<GetLeaderboardRank> {
    static constexpr std::string_view servletPath = "qrux/getleaderboardrank";
    struct Request {
        std::vector<std::string> boardIds;
        std::optional<std::vector<double>> scores;

        ENGINE_DESCRIBE(Request, (), boardIds, scores)
    };
    struct Response : ResponseBase {
        std::vector<BoardRank> ranks;

        ENGINE_DESCRIBE(Response, (ResponseBase), ranks)
    };
};

}  // namespace ZarvoNet::API::Qrux
