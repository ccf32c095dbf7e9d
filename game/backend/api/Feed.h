#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/Servlet.h"
#include "game/foundation/TimeUtil.h"

#include <optional>

/// Operations for the news that moderators write for all players.
namespace ZarvoNet::API {

struct FeedEvent {
    /// What belongs to the message, such as the name of something in it.
    struct Meta {
        std::string text;
        std::string type;
        Engine::OrderedMap<std::string, std::string> parameters;

        ENGINE_DESCRIBE(Meta, (), text, type, parameters)
    };

    std::string channel;  ///< what it is about
    int64_t posted = 0;   ///< in milliseconds since 1970 UTC
    std::string message;
    std::vector<Meta> metaData;

    Engine::DateTime postedDate() const { return Utils::TimeUtil::MillisecondsToLocalDate(posted); }

    ENGINE_DESCRIBE(FeedEvent, (), channel, posted, message, metaData)
};

/// Lists the news since a moment, the newest first.
struct GetFeed : Servlet<GetFeed> {
    static constexpr std::string_view servletPath = "getfeed";
    struct Request {
        int64_t dateFrom = 0;  ///< in milliseconds since 1970 UTC
        int count = 50;
        std::optional<std::string> cursor;  ///< how many newer ones to leave out, as text

        ENGINE_DESCRIBE(Request, (), dateFrom, count, cursor)
    };
    struct Response : ResponseBase {
        std::vector<FeedEvent> events;

        ENGINE_DESCRIBE(Response, (ResponseBase), events)
    };
};

/// For moderators.
struct CreateFeedEvent : Servlet<CreateFeedEvent> {
    static constexpr std::string_view servletPath = "createfeedevent";
    struct Request {
        std::string channel;
        std::string message;

        ENGINE_DESCRIBE(Request, (), channel, message)
    };
};

}  // namespace ZarvoNet::API
