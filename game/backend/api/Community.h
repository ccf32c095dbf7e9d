#pragma once

#include "game/backend/api/Tracks.h"

/// Further operations for published tracks: what players think of them, what moderators have chosen, and what
/// tools need.
namespace ZarvoNet::API::Qrux {

/// Tells whether the player likes a track of another one. The last time counts.
struct RateLevel : Servlet<RateLevel> {
    static constexpr std::string_view servletPath = "qrux/ratelevel";
    struct Request {
        std::string levelId;
        bool like = false;

        ENGINE_DESCRIBE(Request, (), levelId, like)
    };
};

/// Lists those of other players that the player has not rated yet.
struct GetUnratedPublishedLevels : Servlet<GetUnratedPublishedLevels> {
    static constexpr std::string_view servletPath = "qrux/getunratedpublishedlevels";
    using Request = GetPublishedLevels::Request;
    using Response = GetPublishedLevels::Response;
};

struct GetFavoriteLevels : Servlet<GetFavoriteLevels> {
    static constexpr std::string_view servletPath = "qrux/getfavoritelevels";
    struct Request {
        int pageSize = 500;
        std::optional<std::string> cursor;

        ENGINE_DESCRIBE(Request, (), pageSize, cursor)
    };
    struct Response : ResponseBase {
        std::vector<std::string> levelIds;
        std::optional<std::string> cursor;

        ENGINE_DESCRIBE(Response, (ResponseBase), levelIds, cursor)
    };
};

struct GetFeaturedLevels : Servlet<GetFeaturedLevels> {
    static constexpr std::string_view servletPath = "qrux/getfeaturedlevels";
    struct Request {
        int pageSize = 25;
        std::optional<std::string> cursor;
        std::string category;  ///< as AddFeaturedLevel has named it

        ENGINE_DESCRIBE(Request, (), pageSize, cursor, category)
    };
    using Response = GetPublishedLevels::Response;
};

/// Lists those who have published tracks, the most liked first.
struct GetBuilders : Servlet<GetBuilders> {
    static constexpr std::string_view servletPath = "qrux/getbuilders";
    struct Builder {
        std::string name;
        std::string userId;
        int64_t rating = 0;  ///< how often players like one of his tracks
        int64_t levels = 0;

        ENGINE_DESCRIBE(Builder, (), name, userId, rating, levels)
    };
    struct Request {
        int pageSize = 25;
        std::optional<std::string> cursor;

        ENGINE_DESCRIBE(Request, (), pageSize, cursor)
    };
    struct Response : ResponseBase {
        std::vector<Builder> builders;
        std::optional<std::string> cursor;

        ENGINE_DESCRIBE(Response, (ResponseBase), builders, cursor)
    };
};

/// Changes a track that the player has published. When it is another way now, its boards begin anew.
struct UpdatePublishedLevel : UploadServlet<UpdatePublishedLevel> {
    static constexpr std::string_view servletPath = "qrux/updatepublishedlevel";
    static constexpr std::array<std::string_view, 1> requiredFiles{"level"};
    struct Request : UploadRequest {
        std::string name;
        int laps = 0;
        std::string environment;
        std::string environmentVariation;
        std::string customLevelId;  ///< of the track

        ENGINE_DESCRIBE(Request, (UploadRequest), name, laps, environment, environmentVariation,
                        customLevelId)
    };
    using Response = PublishLevel::Response;
};

}  // namespace ZarvoNet::API::Qrux

namespace ZarvoNet::API {

/// Lists levels with their files, for tools.
struct ListLevels : Servlet<ListLevels> {
    static constexpr std::string_view servletPath = "listlevels";
    struct Request {
        std::string filter;  ///< a part of their names; empty for all
        bool usedBy = true;  ///< only those that the game itself uses, in one of its packs

        ENGINE_DESCRIBE(Request, (), filter, usedBy)
    };
    struct Response : ResponseBase {
        struct Level {
            struct Blob {
                std::string blobKey;  ///< of the level's file, for GetBlob

                ENGINE_DESCRIBE(Blob, (), blobKey)
            };

            std::string id;
            std::string game;
            Blob blob;
            std::string name;
            std::string designer;
            std::string filename;
            std::string environment;
            int64_t uploaded = 0;

            ENGINE_DESCRIBE(Level, (), id, game, blob, name, designer, filename, environment, uploaded)
        };

        std::vector<Level> levels;

        ENGINE_DESCRIBE(Response, (ResponseBase), levels)
    };
};

}  // namespace ZarvoNet::API
