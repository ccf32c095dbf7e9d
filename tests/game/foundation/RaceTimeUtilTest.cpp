/*
 * Checks how race times, running clocks and gaps become text, and when a new time beats an old
 * one. Tables pair inputs with the exact text expected, among them edge values such as NaN, a
 * missing time and the limits of the formats.
 */
#include "game/foundation/RaceTimeUtil.h"

#include "engine/data/Culture.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace Utils;

TEST(RaceTimeUtil, WritesValidTimesOnly) {
    // Decimals past the third are cut, so 83.4567 ends in .456, yet 59.9999999 is near enough to a
    // minute to become 1:00.000. 900 is still written, 900.001 is not.
    const std::pair<std::optional<double>, const char*> cases[] = {
        {83.4567, "1:23.456"}, {5.05, "0:05.050"}, {900, "15:00.000"}, {59.9999999, "1:00.000"},
        {900.001, "N/A"},      {0, "N/A"},         {-1, "N/A"},        {NAN, "N/A"},
        {std::nullopt, "N/A"},
    };
    for (const auto& [time, text] : cases) EXPECT_EQ(RaceTimeUtil::FormatTime(time), text);
    EXPECT_EQ(RaceTimeUtil::FormatOverallTime(3600.0f, "-", "{0}m{1}s"), "60m0s");
    EXPECT_EQ(RaceTimeUtil::FormatOverallTime(86401.0f, "-", "{0}"), "-");
}

TEST(RaceTimeUtil, WritesRunningClocksInPlace) {
    // Here 59.9999 stays at 59.999, longer times stop at 99:59.999, and negative times and NaN
    // show zero.
    const std::tuple<float, const char*, const char*> cases[] = {
        {59.9999f, "00:59.999", "00:59"}, {83.4567f, "01:23.456", "01:23"}, {6000, "99:59.999", "99:59"},
        {1e30f, "99:59.999", "99:59"},    {-1, "00:00.000", "00:00"},       {NAN, "00:00.000", "00:00"},
    };
    std::string clock, shortClock;
    for (const auto& [time, text, shortText] : cases) {
        RaceTimeUtil::FormatTimeFast(time, clock);
        RaceTimeUtil::FormatShortTimeFast(time, shortClock);
        EXPECT_EQ(clock, text);
        EXPECT_EQ(shortClock, shortText);
    }
}

TEST(RaceTimeUtil, WritesGapsWithTheDecimalsTheyNeed) {
    Engine::Culture::SetCurrent(Engine::Culture::english);
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiff(10.5f, 10.25f), "+0.25");
    // The same gap is written differently by sign: -0.0005 becomes a plain 0.00, while +0.0005
    // keeps four decimals, so being slower never looks like a tie here.
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiff(10.0f, 10.0005f), "0.00");
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiff(10.0005f, 10.0f), "+0.0005");
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiff(8.7f, 10.0f), "-1.30");
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiff(std::nullopt, 10.0f), "");
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiffColored(10.0f, 10.0f), "<color=#1DF261>0.00</color>");
    EXPECT_EQ(RaceTimeUtil::FormatTimeDiffColored(10.5f, 10.25f), "<color=#D83C27>+0.25</color>");
}

TEST(RaceTimeUtil, ComparesWithTheOldTime) {
    EXPECT_TRUE(RaceTimeUtil::IsNewTimeValidAndBetter(std::nullopt, 30));
    EXPECT_TRUE(RaceTimeUtil::IsNewTimeValidAndBetter(30, 29.9));
    EXPECT_FALSE(RaceTimeUtil::IsNewTimeValidAndBetter(30, 30));
    EXPECT_FALSE(RaceTimeUtil::IsNewTimeValidAndBetter(30, std::nullopt));
    EXPECT_FALSE(RaceTimeUtil::IsNewTimeValidAndBetter(std::nullopt, std::nullopt));
}
