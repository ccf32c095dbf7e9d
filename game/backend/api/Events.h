#pragma once

#include "game/backend/RaceEvent.h"
#include "game/backend/Servlet.h"

/// Operations for race events.
namespace ZarvoNet::API::Qrux::Events {

/// Lists the events that are coming, under way and over.
struct GetRaceEvents : Servlet<GetRaceEvents> {
    static constexpr std::string_view servletPath = "qrux/events/getraceevents";
    struct Request {
        RaceEvent::Live live = RaceEvent::live;

        ENGINE_DESCRIBE(Request, (), live)
    };
    struct Response : ResponseBase {
        std::vector<RaceEvent> raceEvents;

        ENGINE_DESCRIBE(Response, (ResponseBase), raceEvents)
    };
};

/// Takes part in an event. This also gives the player his free sessions when they are due.
struct EnterRaceEvent : Servlet<EnterRaceEvent> {
    static constexpr std::string_view servletPath = "qrux/events/enterraceevent";
    struct Request {
        RaceEvent::Live live = RaceEvent::live;
        int64_t eventId = 0;

        ENGINE_DESCRIBE(Request, (), live, eventId)
    };
    struct Response : ResponseBase {
        RaceEvent::UserStats userStats;

        ENGINE_DESCRIBE(Response, (ResponseBase), userStats)
    };
};

/// Uses up one session on a track, once for each name.
struct StartEventRace : Servlet<StartEventRace> {
    static constexpr std::string_view servletPath = "qrux/events/starteventrace";
    struct Request {
        int64_t eventId = 0;
        int trackIndex = 0;   ///< in the event's list
        std::string session;  ///< its name, the same when the player asks again; every call counts without

        ENGINE_DESCRIBE(Request, (), eventId, trackIndex, session)
    };
    struct Response : ResponseBase {
        RaceEvent::UserStats userStats;
        bool canStartRace = false;  ///< there was a session left

        ENGINE_DESCRIBE(Response, (ResponseBase), userStats, canStartRace)
    };
};

}  // namespace ZarvoNet::API::Qrux::Events
