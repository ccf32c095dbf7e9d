#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/Servlet.h"

#include <optional>

/// Operations for drafts, published tracks and packs of them. All times are milliseconds since 1970 UTC.
namespace ZarvoNet::API::Qrux {

/// The best medal that a player has won on a track.
enum class LevelProgress { None, Bronze, Silver, Gold };
BOOST_DESCRIBE_ENUM(LevelProgress, None, Bronze, Silver, Gold)

/// A published track as the server lists it. The second half is about the player who asks.
struct PublishedLevel {
    enum class Order {
        None,
        NameAsc,
        NameDesc,
        UploadedAsc,
        UploadedDesc,
        RatingAsc,
        RatingDesc,
        AttemptsAsc,
        AttemptsDesc
    };
    BOOST_DESCRIBE_NESTED_ENUM(Order, None, NameAsc, NameDesc, UploadedAsc, UploadedDesc, RatingAsc,
                               RatingDesc, AttemptsAsc, AttemptsDesc)

    std::string id;
    std::string name;
    std::string creatorId;
    std::string creatorName;
    int64_t uploaded = 0;
    int64_t laps = 0;
    int64_t targetBikeTier = 0;
    std::string environment;
    std::string environmentVariation;
    bool isImmortalized = false;  ///< its creator can no longer delete it
    float ratingRatio = 0;
    int64_t ratingVotes = 0;
    int64_t globalAttempts = 0;

    LevelProgress progress{};
    int64_t playerAttempts = 0;
    int64_t bestScore = 0;
    int64_t bestLapScore = 0;
    bool isFavorite = false;
    std::optional<bool> isLiked;  ///< none until the player has rated it

    ENGINE_DESCRIBE(PublishedLevel, (), id, name, creatorId, creatorName, uploaded, laps, targetBikeTier,
                    environment, environmentVariation, isImmortalized, ratingRatio, ratingVotes,
                    globalAttempts, progress, playerAttempts, bestScore, bestLapScore, isFavorite, isLiked)
};

/// Lists the player's drafts that the server holds.
struct GetLevelDrafts : Servlet<GetLevelDrafts> {
    static constexpr std::string_view servletPath = "qrux/getleveldrafts";
    struct Draft {
        std::string id;
        std::string name;
        int64_t created = 0;
        int64_t modified = 0;  ///< when the server got its file
        int64_t edited = 0;    ///< when the player last edited it; 0 from older servers
        std::string environment;
        int targetBikeTier = 0;
        std::vector<std::string> versions;  ///< see DraftVersions; none from older servers

        ENGINE_DESCRIBE(Draft, (), id, name, created, modified, edited, environment, targetBikeTier, versions)
    };
    struct Response : ResponseBase {
        std::vector<Draft> drafts;

        ENGINE_DESCRIBE(Response, (ResponseBase), drafts)
    };
};

struct UploadLevelDraft : UploadServlet<UploadLevelDraft> {
    static constexpr std::string_view servletPath = "qrux/uploadleveldraft";
    static constexpr std::array<std::string_view, 1> requiredFiles{"draft"};
    struct Request : UploadRequest {
        std::optional<std::string> draftId;  ///< none for one that the server does not know yet
        std::string name;
        std::string environment;  ///< in lower case
        int targetBikeTier = 0;
        std::string copyId;      ///< the same whenever this device sends the draft
        int64_t lastSynced = 0;  ///< when this device last sent or got it; what older servers go by
        int64_t created = 0;     ///< by the player, as is the next one; 0: now
        int64_t edited = 0;
        std::vector<std::string> versions;  ///< see DraftVersions; none from older clients

        ENGINE_DESCRIBE(Request, (UploadRequest), draftId, name, environment, targetBikeTier, copyId,
                        lastSynced, created, edited, versions)
    };
    struct Response : UploadResponse {
        std::string draftId;  ///< another one when two devices have changed the draft: both versions stay
        std::string name;
        std::vector<std::string>
            versions;  ///< of what the server has now, which may be newer than what it got

        ENGINE_DESCRIBE(Response, (UploadResponse), draftId, name, versions)
    };
};

struct DownloadLevelDraft : DownloadServlet<DownloadLevelDraft> {
    static constexpr std::string_view servletPath = "qrux/downloadleveldraft";
    struct Request {
        std::string draftId;

        ENGINE_DESCRIBE(Request, (), draftId)
    };
};

struct DeleteLevelDraft : Servlet<DeleteLevelDraft> {
    static constexpr std::string_view servletPath = "qrux/deleteleveldraft";
    struct Request {
        std::string draftId;
        std::vector<std::string> versions;  ///< that the player knows: any other one stays; none for all

        ENGINE_DESCRIBE(Request, (), draftId, versions)
    };
};

struct PublishLevel : UploadServlet<PublishLevel> {
    static constexpr std::string_view servletPath = "qrux/publishlevel";
    static constexpr std::array<std::string_view, 1> requiredFiles{"level"};
    struct Request : UploadRequest {
        std::string name;
        int laps = 0;
        std::string environment;
        std::string environmentVariation;
        int targetBikeTier = 0;

        ENGINE_DESCRIBE(Request, (UploadRequest), name, laps, environment, environmentVariation,
                        targetBikeTier)
    };
    struct Response : UploadResponse {
        std::string levelId;

        ENGINE_DESCRIBE(Response, (UploadResponse), levelId)
    };
};

struct DeletePublishedLevel : Servlet<DeletePublishedLevel> {
    static constexpr std::string_view servletPath = "qrux/deletepublishedlevel";
    struct Request {
        std::string levelId;

        ENGINE_DESCRIBE(Request, (), levelId)
    };
    struct Response : ResponseBase {
        bool isImmortalized = false;  ///< the track was kept

        ENGINE_DESCRIBE(Response, (ResponseBase), isImmortalized)
    };
};

struct GetIsPublishedLevelNameAvailable : Servlet<GetIsPublishedLevelNameAvailable> {
    static constexpr std::string_view servletPath = "qrux/getispublishedlevelnameavailable";
    struct Request {
        std::string levelName;

        ENGINE_DESCRIBE(Request, (), levelName)
    };
    struct Response : ResponseBase {
        bool available = false;

        ENGINE_DESCRIBE(Response, (ResponseBase), available)
    };
};

/// Lists the tracks of all players, page by page.
struct GetPublishedLevels : Servlet<GetPublishedLevels> {
    static constexpr std::string_view servletPath = "qrux/getpublishedlevels";
    struct Request {
        PublishedLevel::Order order{};
        int pageSize = 25;
        std::optional<std::string> cursor;  ///< as the last page gave it; none for the first page

        ENGINE_DESCRIBE(Request, (), order, pageSize, cursor)
    };
    struct Response : ResponseBase {
        std::vector<PublishedLevel> levels;
        std::optional<std::string> cursor;  ///< none after the last page

        ENGINE_DESCRIBE(Response, (ResponseBase), levels, cursor)
    };
};

/// Lists the tracks of one player, page by page.
struct GetPublishedLevelsFromUser : Servlet<GetPublishedLevelsFromUser> {
    static constexpr std::string_view servletPath = "qrux/getpublishedlevelsfromuser";
    struct Request {
        std::optional<std::string> userId;  ///< none for the player who asks
        PublishedLevel::Order order{};
        int pageSize = 25;
        std::optional<std::string> cursor;

        ENGINE_DESCRIBE(Request, (), userId, order, pageSize, cursor)
    };
    struct Response : GetPublishedLevels::Response {
        std::optional<int64_t> usedSlots;  ///< how many tracks the player has published
        std::optional<int64_t> maxSlots;   ///< and how many he may

        ENGINE_DESCRIBE(Response, (GetPublishedLevels::Response), usedSlots, maxSlots)
    };
};

struct GetPublishedLevelsFromIds : Servlet<GetPublishedLevelsFromIds> {
    static constexpr std::string_view servletPath = "qrux/getpublishedlevelsfromids";
    struct Request {
        std::vector<std::string> levelIds;

        ENGINE_DESCRIBE(Request, (), levelIds)
    };
    struct Response : ResponseBase {
        Engine::OrderedMap<std::string, PublishedLevel> levels;  ///< by id
        std::vector<std::string> missingLevels;                  ///< ids that the server does not know

        ENGINE_DESCRIBE(Response, (ResponseBase), levels, missingLevels)
    };
};

/// Gives any track of the players.
struct GetRandomPublishedLevel : Servlet<GetRandomPublishedLevel> {
    static constexpr std::string_view servletPath = "qrux/getrandompublishedlevel";
    struct Response : ResponseBase {
        PublishedLevel level;

        ENGINE_DESCRIBE(Response, (ResponseBase), level)
    };
};

struct DownloadLevel : DownloadServlet<DownloadLevel> {
    static constexpr std::string_view servletPath = "qrux/downloadlevel";
    using Request = DeletePublishedLevel::Request;
};

struct MarkFavoriteLevel : Servlet<MarkFavoriteLevel> {
    static constexpr std::string_view servletPath = "qrux/markfavoritelevel";
    struct Request {
        std::string levelId;
        bool isFavorite = false;

        ENGINE_DESCRIBE(Request, (), levelId, isFavorite)
    };
};

/// Reports what the player did on a track.
struct UpdateLevelProgress : Servlet<UpdateLevelProgress> {
    static constexpr std::string_view servletPath = "qrux/updatelevelprogress";
    struct Request {
        std::string levelId;
        std::optional<LevelProgress> progress;  ///< none leaves it as it is
        std::optional<int64_t> attemptsSinceLastUpdate;
        /// With a counter, what is sent again counts once: a name that the client has given to its count on
        /// this track, and all that it has counted so.
        std::optional<std::string> counter;
        std::optional<int64_t> allAttempts;

        ENGINE_DESCRIBE(Request, (), levelId, progress, attemptsSinceLastUpdate, counter, allAttempts)
    };
};

/// For moderators.
struct AddFeaturedLevel : Servlet<AddFeaturedLevel> {
    static constexpr std::string_view servletPath = "qrux/addfeaturedlevel";
    struct Request {
        std::string category;
        std::string levelId;

        ENGINE_DESCRIBE(Request, (), category, levelId)
    };
};

/// Lists the tracks of a pack, in their order: a zone of the career, or what is raced in versus.
struct GetLevelPack : Servlet<GetLevelPack> {
    static constexpr std::string_view servletPath = "qrux/getlevelpack";
    struct Request {
        std::string packId;

        ENGINE_DESCRIBE(Request, (), packId)
    };
    struct Response : ResponseBase {
        std::vector<std::string> levelIds;

        ENGINE_DESCRIBE(Response, (ResponseBase), levelIds)
    };
};

/// Gives any track of a pack but the one that was raced last.
struct GetRandomLevelFromPack : Servlet<GetRandomLevelFromPack> {
    static constexpr std::string_view servletPath = "qrux/getrandomlevelfrompack";
    struct Request {
        std::string packId;
        std::string lastTrackId;

        ENGINE_DESCRIBE(Request, (), packId, lastTrackId)
    };
    using Response = GetRandomPublishedLevel::Response;
};

/// For moderators: replaces the list, then adds and removes.
struct UpdateLevelPack : Servlet<UpdateLevelPack> {
    static constexpr std::string_view servletPath = "qrux/updatelevelpack";
    struct Request {
        std::string packId;
        std::optional<std::vector<std::string>> levelIds;
        std::optional<std::vector<std::string>> addLevelIds;
        std::optional<std::vector<std::string>> removeLevelIds;

        ENGINE_DESCRIBE(Request, (), packId, levelIds, addLevelIds, removeLevelIds)
    };
    struct Response : ResponseBase {
        std::string message;
        std::vector<std::string> levelIds;

        ENGINE_DESCRIBE(Response, (ResponseBase), message, levelIds)
    };
};

}  // namespace ZarvoNet::API::Qrux
