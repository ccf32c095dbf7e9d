#pragma once

#include "game/backend/Servlet.h"

/// Operations for a ladder on each level: players leave their runs there, and race against those of others.
namespace ZarvoNet::API::Qrux::Ladder {

/// Chooses runs of other players to race against. They were ridden in the same tier with the same settings.
struct MatchmakeReplays : Servlet<MatchmakeReplays> {
    static constexpr std::string_view servletPath = "qrux/ladder/matchmakereplays";
    struct Request {
        std::string levelId;
        int64_t tier = 0;  ///< of the bike
        int bikeLevel = 0;
        int64_t skill = 0;
        std::string settings;
        bool easyMode = false;  ///< only runs of those who have neither a better bike nor more skill
        float percentile = 0;   ///< where on the ladder to look, from 0 for the fastest to 1
        int numReplays = 0;

        ENGINE_DESCRIBE(Request, (), levelId, tier, bikeLevel, skill, settings, easyMode, percentile,
                        numReplays)
    };
    /// The fastest first.
    struct Response : ResponseBase {
        std::vector<std::string> replayIds;
        std::vector<std::string> blobKeys;  ///< of the same runs, for GetBlob

        ENGINE_DESCRIBE(Response, (ResponseBase), replayIds, blobKeys)
    };
};

/// Puts a run on the ladder, in the place of the one that the player has there.
struct UploadReplay : UploadServlet<UploadReplay> {
    static constexpr std::string_view servletPath = "qrux/ladder/uploadreplay";
    static constexpr std::array<std::string_view, 1> requiredFiles{"blob"};
    struct Request : UploadRequest {
        std::string levelId;
        int64_t tier = 0;
        int bikeLevel = 0;
        int64_t skill = 0;
        std::string settings;
        double finishTime = 0;  ///< in seconds

        ENGINE_DESCRIBE(Request, (UploadRequest), levelId, tier, bikeLevel, skill, settings, finishTime)
    };
};

}  // namespace ZarvoNet::API::Qrux::Ladder
