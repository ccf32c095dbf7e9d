#pragma once

#include "engine/core/DateTime.h"
#include "game/backend/EventPrize.h"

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

    bool isJamEvent() const { return unlimitedSessions; }
    bool hasPrizes() const { return !parsedEventPrizes.empty(); }
    // `now` is the server's time, in UTC.
    bool IsActive(const Engine::DateTime& now) const;
    bool IsActiveJamEvent(const Engine::DateTime& now) const { return isJamEvent() && IsActive(now); }
    bool HasEnded(const Engine::DateTime& now) const;
    Engine::TimeSpan TimeUntilFreeSessions(const Engine::DateTime& now) const;
    /// How often the player may still race on a track, by its place in the list.
    int GetSessions(size_t trackIndex) const;

    /// The board of a track, by its place in the list.
    std::string GetTrackBoardId(size_t trackIndex) const;
    std::vector<std::string> GetAllTrackBoardIds() const;
    /// The board that adds up the times on all tracks.
    std::string GetOverallBoardId() const;
    /// The board whose places the prizes are for.
    std::string GetPrizesBoardId() const;
    /// All that a player gets for a place, from 1; nothing for 0.
    std::vector<ZarvoNet::API::Qrux::EventPrize> GetPrizesForRank(int64_t playerRank) const;

    /// The prizes travel as a text that is JSON itself; an empty one stands for none.
    std::string prizes() const;
    void SetPrizes(const std::string& json);

    ENGINE_DESCRIBE(RaceEvent, (), id, name, startDate, endDate, sessionFreeDailyTime, tracks, userStats,
                    prizes, SetPrizes, sessionSeconds, unlimitedSessions)
};
