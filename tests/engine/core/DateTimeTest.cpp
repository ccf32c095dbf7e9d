/*
 * Checks times, spans and zones mainly by round trips: a value goes to text or number and back and
 * must be the same. Other tests pin the limits, where sums stop instead of overflowing, and the
 * texts that must be refused with an empty result rather than half read.
 */
#include "engine/core/DateTime.h"
#include "engine/core/TimeZone.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(TimeSpan, ReadsAndWritesItsText) {
    const std::pair<const char*, TimeSpan> same[] = {
        {"00:00:00", {}},
        {"02:30:00", TimeSpan::Minutes(150)},
        {"-1.00:00:01", TimeSpan::Seconds(-86401)},
        {"00:00:05.2500000", TimeSpan::Seconds(5.25)},
        {"-10675199.02:48:05.4775808", TimeSpan::minimum},
        {"10675199.02:48:05.4775807", TimeSpan::maximum},
    };
    for (const auto& [text, span] : same) {
        EXPECT_EQ(span.ToText(), text);
        EXPECT_EQ(TimeSpan::Parse(text), span) << text;
    }
    // A number alone counts days, not seconds.
    EXPECT_EQ(TimeSpan::Parse("7"), TimeSpan::Days(7));
    // One day, six hours and five minutes: 30 * 60 + 5 = 1805 minutes.
    EXPECT_EQ(TimeSpan::Parse("1.6:05"), TimeSpan::Minutes(30 * 60 + 5));
    EXPECT_EQ(TimeSpan::Parse("0:0:1.5"), TimeSpan::Seconds(1.5));
    for (const char* text :
         {"", "-", "7h", "24:00", "01:60", "1.", "01:00:", "01:00:00.", "1:2:3:4", " 1:00"})
        EXPECT_FALSE(TimeSpan::Parse(text)) << text;
}

TEST(TimeSpan, StopsAtItsLimits) {
    EXPECT_EQ(TimeSpan::maximum + TimeSpan::Days(1), TimeSpan::maximum);
    // The range reaches one tick further down than up, so the negative of the minimum has no exact
    // value and stops at the maximum.
    EXPECT_EQ(-TimeSpan::minimum, TimeSpan::maximum);
    EXPECT_EQ(TimeSpan::Seconds(1e300), TimeSpan::maximum);
    // DateTime() is the earliest time, so going back from it changes nothing.
    EXPECT_EQ(DateTime() - TimeSpan::Hours(1), DateTime());
    EXPECT_EQ(DateTime::unixEpoch + TimeSpan::maximum, DateTime::maximum);
}

TEST(DateTime, KnowsTheCalendar) {
    // Half a second before midnight. The text below cuts the fraction off; rounding would show the
    // next day.
    const DateTime leapDay = DateTime::FromDate(2024, 2, 29) + TimeSpan::Seconds(86399.5);
    EXPECT_EQ(leapDay.ToText("d.M.yyyy hh:mm:ss tt"), "29.2.2024 11:59:59 PM");
    EXPECT_EQ(leapDay.dayOfWeek(), 4);
    // 31 days of January and 29 of February.
    EXPECT_EQ(leapDay.dayOfYear(), 60);
    EXPECT_EQ(leapDay.date() + TimeSpan::Days(1), DateTime::FromDate(2024, 3, 1));
    EXPECT_EQ(DateTime().ToText("yyyy-MM-dd HH"), "0001-01-01 00");
    EXPECT_EQ(DateTime::maximum.ToText("yyyy-MM-dd hh"), "9999-12-31 11");
    EXPECT_EQ(DateTime::FromDate(1970, 1, 1), DateTime::unixEpoch);
}

TEST(DateTime, SurvivesTextsAndNumbers) {
    const DateTime utc = DateTime::FromDate(2019, 9, 2) + TimeSpan::Seconds(3723);
    for (const DateTime& time : {utc, DateTime(), DateTime::maximum - TimeSpan{9'999'999}}) {
        const DateTime fromText = DateTime::ParseIso(time.ToIsoText()).value();
        const DateTime fromNumber = DateTime::FromNumber(time.ToNumber());
        EXPECT_EQ(fromText, time);
        EXPECT_EQ(fromText.kind, time.kind);
        EXPECT_EQ(fromNumber, time);
        EXPECT_EQ(fromNumber.kind, time.kind);
    }
    EXPECT_EQ(utc.ToIsoText(), "2019-09-02T01:02:03Z");
    EXPECT_EQ(utc.ToLocal().ToIsoText(), "2019-09-02T01:02:03Z");
    // The kind travels in the number as well: a UTC time has bit 62 set above its ticks.
    EXPECT_EQ(utc.ToNumber(), utc.ticks + (int64_t{1} << 62));
    EXPECT_EQ(DateTime().ToNumber(), 0);
    for (const char* text :
         {"", "2019-09-02", "2019-9-02T01:02:03Z", "2019-02-30T00:00:00", "2019-13-01T00:00:00Z",
          "2019-09-02T24:00:00", "2019-09-02T01:02:03Zulu", "0000-01-01T00:00:00"})
        EXPECT_FALSE(DateTime::ParseIso(text)) << text;
}

TEST(TimeZone, FollowsTheChangesOfItsText) {
    // Central Europe in 2024: summer time from 31 March to 27 October, 01:00 UTC.
    const TimeZone zone = TimeZone::Parse("1420070400:3600 1711846800:7200 1729990800:3600").value();
    const DateTime spring = DateTime::FromDate(2024, 3, 31) + TimeSpan::Hours(1);
    // One tick before the change it is still 01:59 there; at the change the clock jumps from 2 to
    // 3.
    EXPECT_EQ(zone.FromUtc(spring - TimeSpan{1}).hour(), 1);
    EXPECT_EQ(zone.FromUtc(spring).hour(), 3);
    // Times before the first entry use the offset of that entry.
    EXPECT_EQ(zone.FromUtc(DateTime::FromDate(2000, 7, 1)).hour(), 1);
    for (int hour = 0; hour < 24 * 366; ++hour) {
        const DateTime utc = DateTime::FromDate(2024, 1, 1) + TimeSpan::Hours(hour);
        // At 01:00 UTC clocks there show 2 for the second time. The local time alone can't tell
        // which one is meant, and ToUtc takes the earlier, 00:00 UTC.
        const bool isSecondAutumnHour = utc == DateTime::FromDate(2024, 10, 27) + TimeSpan::Hours(1);
        EXPECT_EQ(zone.ToUtc(zone.FromUtc(utc)), isSecondAutumnHour ? utc - TimeSpan::Hours(1) : utc);
    }
    for (const char* text : {"", "Europe/Stockholm", "12", "12:", "1:3600 2", "1:999999"})
        EXPECT_FALSE(TimeZone::Parse(text)) << text;
}

TEST(TimeZone, KeepsTheDevicesZoneAsText) {
    const TimeZone& device = TimeZone::Device();
    // Compares texts, so it holds whatever zone the machine is set to.
    EXPECT_EQ(TimeZone::Parse(device.ToText()).value().ToText(), device.ToText());
}
