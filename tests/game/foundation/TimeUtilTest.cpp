/*
 * Checks server time, the stored time zone, age tests, texts for spans and dates, and the seasons.
 * Tests that need a clock or preferences make an Application of their own, so that they start
 * afresh. Where a date matters, the clock is advanced or set by hand.
 */
#include "engine/core/Application.h"
#include "engine/core/TimeZone.h"
#include "engine/data/Culture.h"
#include "game/foundation/SeasonManager.h"
#include "game/foundation/TimeUtil.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Utils;

namespace {

const DateTime serverStart = DateTime::FromDate(2024, 5, 1);

// Hours may have a fraction: 23 + 55 / 60.0 is 23:55. It sets the clock of the current
// Application, so one must exist.
void SetDate(int month, int day, double hour) {
    Application::Current().clock.DriveByHand(DateTime::FromDate(2024, month, day) + TimeSpan::Hours(hour));
}

}  // namespace

TEST(TimeUtil, FollowsTheServersClock) {
    {
        // This Application is gone before the next one begins, and the server time it was given
        // must not pass on.
        Application earlierRun;
        TimeUtil::UpdateServerTime(serverStart);
    }
    Application application;
    EXPECT_FALSE(TimeUtil::hasServerTime());
    EXPECT_EQ(TimeUtil::ToServerMillis(TimeUtil::serverTime()), 0);
    TimeUtil::UpdateServerTime(serverStart);
    application.clock.Advance(90);
    EXPECT_EQ(TimeUtil::serverTime(), serverStart + TimeSpan::Seconds(90));
    // The sample is the time last received and stands still, unlike serverTime, which has moved on
    // by the 90 seconds.
    EXPECT_EQ(TimeUtil::serverTimeSample(), serverStart);
    EXPECT_EQ(TimeUtil::ServerMillisToDateTime(TimeUtil::ToServerMillis(serverStart)), serverStart);
}

TEST(TimeUtil, KeepsTheChosenTimeZoneForADay) {
    const std::string stored = "0:-7200";
    // If the device were in this zone, a kept zone and a newly chosen one would look the same.
    ASSERT_NE(stored, TimeZone::Device().ToText());
    const auto hoursAgo = [](int hours) {  // as a count from 1601-01-01
        return std::to_string((serverStart - TimeSpan::Hours(hours) - DateTime::FromDate(1601, 1, 1)).ticks);
    };
    struct Case {
        const char* zone;
        std::string chosenAt;
        bool hasServerTime;
        bool isKept;
    };
    // A choice lasts a day: one made 23 hours ago is kept, one made 25 hours ago is not. Without
    // server time its age is not held against it, so 25 hours pass too. A moment or a zone that
    // cannot be read leads to the device's zone.
    for (const Case& test :
         {Case{"0:-7200", hoursAgo(23), true, true}, Case{"0:-7200", hoursAgo(25), true, false},
          Case{"0:-7200", hoursAgo(25), false, true}, Case{"0:-7200", "yesterday", true, false},
          Case{"Atlantis", hoursAgo(23), true, false}}) {
        Application application;
        application.preferences.SetText("TimeZoneInfo", test.zone);
        application.preferences.SetText("TimeZoneInfoLastUpdated", test.chosenAt);
        if (test.hasServerTime) TimeUtil::UpdateServerTime(serverStart);
        const std::string expected = test.isKept ? stored : TimeZone::Device().ToText();
        EXPECT_EQ(TimeUtil::timeZoneInfo().ToText(), expected) << test.zone << ' ' << test.chosenAt;
        EXPECT_EQ(application.preferences.GetText("TimeZoneInfo"), expected);
    }
}

TEST(TimeUtil, ChoosesAnOutdatedZoneAnewOnceTheServerTimeIsKnown) {
    Application application;
    TimeUtil::UpdateTimeZoneInfo();
    // Only the zone's text is replaced here; whatever the first call stored as the moment of
    // choice stays. That choice was made without server time, so it holds until the time is known
    // and then counts as outdated.
    application.preferences.SetText("TimeZoneInfo", "0:-7200");
    TimeUtil::UpdateTimeZoneInfo();
    EXPECT_EQ(TimeUtil::timeZoneInfo().ToText(), "0:-7200");
    TimeUtil::UpdateServerTime(serverStart);
    TimeUtil::UpdateTimeZoneInfo();
    EXPECT_EQ(TimeUtil::timeZoneInfo().ToText(), TimeZone::Device().ToText());
}

TEST(TimeUtil, TellsOldFromRecent) {
    Application application;
    const DateTime now = application.clock.utcNow();
    // Exactly 10 seconds is not yet older. A moment in the future counts as old, and so does a
    // default DateTime, even against a limit of 1e9 seconds, which is nearly 32 years.
    EXPECT_FALSE(TimeUtil::IsOlderThanSeconds(now - TimeSpan::Seconds(10), 10));
    EXPECT_TRUE(TimeUtil::IsOlderThanSeconds(now - TimeSpan::Seconds(11), 10));
    EXPECT_TRUE(TimeUtil::IsOlderThanSeconds(now + TimeSpan::Seconds(1), 10));
    EXPECT_TRUE(TimeUtil::IsOlderThanSeconds(DateTime(), 1e9f));
    // At 10:00 the next 9:00 is 23 hours off. At the very time of day the wait is zero, not a
    // whole day.
    EXPECT_EQ(TimeUtil::TimeUntilTimeOfDay(serverStart + TimeSpan::Hours(10), TimeSpan::Hours(9)),
              TimeSpan::Hours(23));
    EXPECT_EQ(TimeUtil::TimeUntilTimeOfDay(serverStart, TimeSpan()), TimeSpan());
}

TEST(TimeUtil, WritesCountdowns) {
    struct Case {
        double seconds;
        const char* withSeconds;
        const char* withoutSeconds;
        const char* days;
    };
    // A negative span shows as one of the smallest unit, a second or a minute, not as zero. The
    // days form drops the second unit below a day: 7200 seconds give 2 hours alone, while 176400
    // still give 2 days and 1 hour.
    const Case cases[] = {
        {2 * 86400 + 3600, "2<size=-10>D</size> 1<size=-10>H</size>",
         "2<size=-10>D</size> 1<size=-10>H</size>", "2<size=-16>D</size> 1<size=-16>H</size>"},
        {7200, "2<size=-10>H</size> 0<size=-10>M</size>", "2<size=-10>H</size> 0<size=-10>M</size>",
         "2<size=-16>H</size>"},
        {90, "1<size=-10>M</size> 30<size=-10>S</size>", "1<size=-10>M</size>", "1<size=-16>M</size>"},
        {-5, "1<size=-10>S</size>", "1<size=-10>M</size>", "1<size=-16>M</size>"},
    };
    for (const Case& test : cases) {
        const TimeSpan span = TimeSpan::Seconds(test.seconds);
        EXPECT_EQ(TimeUtil::ToUIString(span, -10, true), test.withSeconds);
        EXPECT_EQ(TimeUtil::ToUIString(span, -10, false), test.withoutSeconds);
        EXPECT_EQ(TimeUtil::ToStringCountdownDays(span), test.days);
    }
    // Units that are zero are left out, so neither hours nor minutes appear between the days and
    // the seconds.
    const TimeSpan span = TimeSpan::Hours(48) + TimeSpan::Milliseconds(1500);
    EXPECT_EQ(TimeUtil::ToStringLogFriendly(span), "2 days 1 seconds 500 milliseconds");
    EXPECT_EQ(TimeUtil::ToStringLargestOnly(span), "2 days");
    EXPECT_EQ(TimeUtil::ToStringLargestOnly(TimeSpan{12}), "12 ticks");
}

TEST(TimeUtil, NamesDates) {
    EXPECT_EQ(TimeUtil::DayOfWeekName(serverStart), "Wednesday");
    EXPECT_EQ(TimeUtil::MonthName(serverStart), "May");
    EXPECT_EQ(TimeUtil::ToUIDate(serverStart), "5/1/2024");
    EXPECT_EQ(TimeUtil::ToFilenameSafeString(serverStart), "2024-05-01T00.00.00");
}

TEST(SeasonManager, KnowsWhenSeasonsBeginAndEnd) {
    Application application;
    struct Case {
        bool (*season)();
        int month, day;
        double hour;
        bool isIt;
    };
    // New Year runs from 23:55 (23.9 is 23:54) until just before 4:00. Halloween includes November
    // 3 and Christmas includes January 5. As 2024 is a leap year, its 256th day is September 12,
    // not 13.
    const Case cases[] = {
        {SeasonManager::isNewYear, 12, 31, 23.9, false},
        {SeasonManager::isNewYear, 12, 31, 23 + 55 / 60.0, true},
        {SeasonManager::isNewYear, 1, 1, 3.99, true},
        {SeasonManager::isNewYear, 1, 1, 4, false},
        {SeasonManager::isHalloween, 10, 23, 23, false},
        {SeasonManager::isHalloween, 10, 24, 0, true},
        {SeasonManager::isHalloween, 11, 3, 23, true},
        {SeasonManager::isHalloween, 11, 4, 0, false},
        {SeasonManager::isChristmas, 12, 19, 23, false},
        {SeasonManager::isChristmas, 12, 20, 0, true},
        {SeasonManager::isChristmas, 1, 5, 23, true},
        {SeasonManager::isChristmas, 1, 6, 0, false},
        {SeasonManager::isProgrammersDay, 9, 12, 0, true},
        {SeasonManager::isProgrammersDay, 9, 13, 0, false},
    };
    for (const Case& test : cases) {
        SetDate(test.month, test.day, test.hour);
        EXPECT_EQ(test.season(), test.isIt) << test.month << '/' << test.day << ' ' << test.hour;
    }
}
