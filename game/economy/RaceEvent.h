#pragma once

#include "engine/core/DateTime.h"
#include "game/economy/EventPrize.h"

#include <vector>

/// A competition on one or more tracks, open to everybody for some days, as the server lists it.
struct RaceEvent {
    /// Whom an event is ready for.
    enum class Live : int32_t { No, Alpha, Beta, Release };
    BOOST_DESCRIBE_NESTED_ENUM(Live, No, Alpha, Beta, Release)
    static constexpr Live live = Live::Release;  ///< the events that this game asks for

    /// The sessions that the player got and used up. Each list has one entry for each track.
    struct UserStats {
        int64_t lastEarnedSessionTime = 0;  ///< when he last got free ones, in milliseconds since 1970 UTC
        std::vector<int> earnedSessions;
        std::vector<int> boughtSessions;
        std::vector<int> usedSessions;

        ENGINE_DESCRIBE(UserStats, (), lastEarnedSessionTime, earnedSessions, boughtSessions, usedSessions)
    };

    int64_t id = 0;  ///< from 1
    std::string name;
    int64_t startDate = 0;             ///< in milliseconds since 1970 UTC
    int64_t endDate = 0;               ///< likewise
    std::string sessionFreeDailyTime;  ///< the time of day, in UTC, that brings free sessions: "13:30"
    std::vector<std::string> tracks;   ///< their ids
    UserStats userStats;
    std::vector<ZarvoNet::API::Qrux::EventPrize> parsedEventPrizes;
    int sessionSeconds = 0;          ///< how long one session lasts
    bool unlimitedSessions = false;  ///< a jam: everybody races as often and as long as he likes

    Engine::DateTime startDateTime() const;
    Engine::DateTime endDateTime() const;
    /// 00:13:30 when the server names no time that can be read.
    Engine::TimeSpan sessionFreeDailyTimeSpan() const;

    /// The prizes travel as a text that is JSON itself; an empty one stands for none.
    std::string prizes() const;
    void SetPrizes(const std::string& json);

    ENGINE_DESCRIBE(RaceEvent, (), id, name, startDate, endDate, sessionFreeDailyTime, tracks, userStats,
                    prizes, SetPrizes, sessionSeconds, unlimitedSessions)
};
