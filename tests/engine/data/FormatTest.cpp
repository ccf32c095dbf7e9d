/*
 * Checks how numbers, dates and texts are put into format strings. One table runs each number
 * through English and Swedish, which differ in their decimal and grouping signs. The other tests
 * cover dates, the order and escaping of placeholders, and the format strings that must be
 * refused.
 */
#include "engine/data/Format.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Format, WritesNumbersAsAsked) {
    struct Case {
        const char* format;
        FormatValue value;
        const char* english;
        const char* swedish;
    };
    // Rounding comes before grouping and the sign: -999.96 becomes -1,000.0, and -0.004 loses its
    // minus as 0.00. Halves go away from zero as the number reads in decimal, so 2.675 gives 2.68
    // although the double lies slightly below it. D3 pads the digits without counting the minus,
    // and x8 shows -1 as its 32 bits. Without a format, floating-point numbers are written out
    // without an exponent.
    const Case cases[] = {
        {"{0:D3}", 7, "007", "007"},
        {"{0:D3}", -1234, "-1234", "-1234"},
        {"{0:x8}", -1, "ffffffff", "ffffffff"},
        {"{0:x16}", int64_t{255}, "00000000000000ff", "00000000000000ff"},
        {"{0:N0}", 1234567, "1,234,567", "1\u00A0234\u00A0567"},
        {"{0:n1}", -999.96f, "-1,000.0", "-1\u00A0000,0"},
        {"{0:F1}", 0.05, "0.1", "0,1"},
        {"{0:F2}", 2.675, "2.68", "2,68"},
        {"{0:F2}", -0.004, "0.00", "0,00"},
        {"{0:F4}", 0.5f, "0.5000", "0,5000"},
        {"{0:0}", 99.5f, "100", "100"},
        {"{0:0.000}", 1.0f / 3, "0.333", "0,333"},
        {"{0:G29}", Decimal::Parse("12.500").value(), "12.5", "12,5"},
        {"{0}", Decimal::Parse("12.500").value(), "12.500", "12,500"},
        {"{0:G3}", 12345, "12300", "12300"},
        {"{0}", 0.1f, "0.1", "0,1"},
        {"{0}", 0.1, "0.1", "0,1"},
        {"{0}", 30.0f, "30", "30"},
        {"{0}", 1e7f, "10000000", "10000000"},
        {"{0}", -1.5e20, "-150000000000000000000", "-150000000000000000000"},
        {"{0}", 2.5e-7, "0.00000025", "0,00000025"},
        {"{0}", INT64_MIN, "-9223372036854775808", "-9223372036854775808"},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(Format(Culture::english, test.format, test.value), test.english) << test.format;
        EXPECT_EQ(Format(Culture::swedish, test.format, test.value), test.swedish) << test.format;
    }
}

TEST(Format, WritesDatesInTheCulture) {
    // 14 hours and 5 seconds after midnight, which tells 12-hour from 24-hour clocks and shows
    // whether minutes and seconds are padded.
    const DateTime time = DateTime::FromDate(2019, 9, 2) + TimeSpan::Seconds(14 * 3600 + 5);
    EXPECT_EQ(Format(Culture::english, "{0}", time), "9/2/2019 2:00:05 PM");
    EXPECT_EQ(Format(Culture::swedish, "{0}", time), "2019-09-02 14:00:05");
    EXPECT_EQ(Format(Culture::invariant, "{0} {1}", time, TimeSpan::Days(1)),
              "09/02/2019 14:00:05 1.00:00:00");
}

TEST(Format, FillsTextsFromOutside) {
    const std::string name = "Sam";
    EXPECT_EQ(Format("{1}: {0} of {0}, {2}", 3, name, true), "Sam: 3 of 3, True");
    // Doubled braces stand for single ones. In {{0:F{0}}} the inner {0} becomes 1, so the result
    // is itself a format string with one decimal.
    EXPECT_EQ(Format("{{0:F{0}}}/{{1:G29}}", 1), "{0:F1}/{1:G29}");
    EXPECT_EQ(Format(""), "");
    // Only argument 0 is given, so {1} is out of range. The others have a stray brace, a bad
    // index, or a format that is unknown, has something left over or asks for too many digits.
    for (const char* text :
         {"{", "}", "{}", "{0", "{a}", "{-1}", "{1}", "{0 }", "{0:q}", "{0:F1x}", "{0:D999999999}", "{0:0x}"})
        EXPECT_THROW(Format(text, 1), FormatError) << text;
}
