/*
 * Checks how race events are read from the server's JSON and what they then say about times,
 * sessions and prizes. The prizes travel as a text that is itself JSON; reading turns it into
 * parsedEventPrizes, and prizes() turns these back into text. The questions about time take the
 * present moment as an argument, so the tests depend on no clock and need neither an application
 * nor tables.
 */
#include "engine/data/Json.h"
#include "game/backend/api/Events.h"

#include <gtest/gtest.h>

using Engine::TimeSpan;
using ZarvoNet::API::Qrux::Events::GetRaceEvents;

namespace Json = Engine::Json;

TEST(RaceEvent, IsReadFromTheServersList) {
    // The server may send null for lists, statistics and prizes, and reading has to treat this as
    // empty and not as an error.
    const auto answer = Json::Read<GetRaceEvents::Response>(
        R"({"result":1,"raceEvents":[{"id":7,"startDate":1700000000000,"endDate":1700086400000,"tracks":null,)"
        R"("sessionFreeDailyTime":"13:30","userStats":null,"prizes":"[{\"rewardType\":\"xp\",)"
        R"(\"rewardValue\":\"50\",\"positionMin\":2,\"positionMax\":3}]"},{"prizes":null}]})");
    ASSERT_EQ(answer.raceEvents.size(), 2u);
    const RaceEvent& event = answer.raceEvents[0];
    // Dates are milliseconds since 1970: the two lie 86,400,000 apart, which is one day.
    EXPECT_EQ(event.startDateTime().ToIsoText(), "2023-11-14T22:13:20Z");
    EXPECT_EQ(event.endDateTime() - event.startDateTime(), TimeSpan::Days(1));
    ASSERT_EQ(event.parsedEventPrizes.size(), 1u);
    EXPECT_EQ(event.parsedEventPrizes[0].rewardValue, "50");
    EXPECT_EQ(event.parsedEventPrizes[0].positionMax, 3);
    EXPECT_TRUE(answer.raceEvents[1].parsedEventPrizes.empty());

    EXPECT_TRUE(Json::Read<GetRaceEvents::Response>(R"({"raceEvents":null})").raceEvents.empty());
}

TEST(RaceEvent, PrizesTravelAsText) {
    // The quotes in the value are escaped twice, once in the inner text and once in the outer
    // JSON, and both have to be undone.
    const RaceEvent event{.parsedEventPrizes = {{"item", "Wheels_\"3\"", 1, 1}, {"xp", "50", 2, 10}}};
    const auto copy = Json::Read<RaceEvent>(Json::Write(event, Json::Dialect::Wire));
    ASSERT_EQ(copy.parsedEventPrizes.size(), 2u);
    EXPECT_EQ(copy.parsedEventPrizes[0].rewardValue, "Wheels_\"3\"");
    EXPECT_EQ(copy.parsedEventPrizes[1].positionMax, 10);
    EXPECT_EQ(RaceEvent().prizes(), "[]");
    // A broken prize text costs the event its prizes, but reading does not fail.
    EXPECT_FALSE(Json::Read<RaceEvent>(R"({"prizes":"[{"})").hasPrizes()) << "and the event is there";
}

TEST(RaceEvent, FreeSessionsComeAtATimeOfDay) {
    // Seconds may be left out. An empty or unreadable text gives the default, 13 minutes and 30
    // seconds after midnight.
    for (const auto& [text, time] :
         {std::pair{"13:30", "13:30:00"}, {"07:05:09", "07:05:09"}, {"", "00:13:30"}, {"noon", "00:13:30"}})
        EXPECT_EQ(RaceEvent{.sessionFreeDailyTime = text}.sessionFreeDailyTimeSpan().ToText(), time) << text;
}

TEST(RaceEvent, IsActiveBetweenItsEnds) {
    const RaceEvent event{.startDate = 1000, .endDate = 5000, .unlimitedSessions = true};
    // The event runs from second 1 to second 5, and both ends are outside: at 5 it is no longer
    // active but does not count as ended yet.
    for (const auto& [seconds, isActive, hasEnded] :
         {std::tuple(1, false, false), {2, true, false}, {5, false, false}, {6, false, true}}) {
        const auto now = Engine::DateTime::unixEpoch + TimeSpan::Seconds(seconds);
        EXPECT_EQ(event.IsActiveJamEvent(now), isActive) << seconds;
        EXPECT_EQ(event.HasEnded(now), hasEnded) << seconds;
    }
    // Today's free sessions came at the default time, 00:13:30, which is 30 seconds ago, so the
    // next ones are a day less 30 seconds away.
    const auto quarterPast = Engine::DateTime::unixEpoch + TimeSpan::Minutes(14);
    EXPECT_EQ(event.TimeUntilFreeSessions(quarterPast).ToText(), "23:59:30");
}

TEST(RaceEvent, CountsSessionsOfTracksThatNobodyHasRacedOn) {
    // Sessions are earned plus bought less used, and a missing entry counts as 0. The first track
    // has 2 + 1 - 3 = 0, the second 3 + 0 - 0 = 3, and an index beyond the lists gives 0.
    RaceEvent event{.tracks = {"a", "b"},
                    .userStats = {.earnedSessions = {2, 3}, .boughtSessions = {1}, .usedSessions = {3}}};
    EXPECT_EQ(event.GetSessions(0), 0);
    EXPECT_EQ(event.GetSessions(1), 3);
    EXPECT_EQ(event.GetSessions(2), 0);
    event.unlimitedSessions = true;
    EXPECT_EQ(event.GetSessions(2), 9999);
}

TEST(RaceEvent, PrizesAddUpTowardsTheFirstPlace) {
    RaceEvent event{.id = 7,
                    .tracks = {"a"},
                    .parsedEventPrizes = {{"xp", "1", 1, 1}, {"xp", "2", 2, 3}, {"xp", "3", 4, 10}}};
    // A rank also gets the prizes of the places below it: rank 3 gets those for 2-3 and 4-10, rank
    // 1 all three. Rank 0 and ranks after the last prize get none.
    for (const auto& [rank, count] : {std::pair(0, 0u), {1, 3u}, {3, 2u}, {10, 1u}, {11, 0u}})
        EXPECT_EQ(event.GetPrizesForRank(rank).size(), count) << rank;
    // With a single track its own board decides the prizes, with several the overall one does.
    EXPECT_EQ(event.GetPrizesBoardId(), "event7|a");
    event.tracks.push_back("b");
    EXPECT_EQ(event.GetPrizesBoardId(), "event7|overall");
    EXPECT_EQ(event.GetAllTrackBoardIds(), (std::vector<std::string>{"event7|a", "event7|b"}));
}
