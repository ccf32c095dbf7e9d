/*
 * Checks which texts count as decimals, that trailing zeros are kept in writing but ignored in
 * comparing, and how surplus digits are rounded.
 */
#include "engine/data/Decimal.h"

#include <string>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

Decimal Read(const char* text) {
    return Decimal::Parse(text).value();
}

}  // namespace

TEST(Decimal, ReadsAndWritesTexts) {
    for (const char* text : {"0", "-12.50", "0.0000000000000000000000000001", "9999999999999999999999999999"})
        EXPECT_EQ(Read(text).ToText(), text);
    for (const char* text : {"", "-", ".", "1,5", "1e5", " 1", "1.2.3", "10000000000000000000000000000"})
        EXPECT_FALSE(Decimal::Parse(text)) << text;
    EXPECT_EQ(Read("1.50"), Read("1.5"));
    EXPECT_LT(Read("-0.01"), 0);
}

TEST(Decimal, RoundsHalvesToTheEvenNeighbour) {
    const std::string digits = "0.000000000000000000000000012";
    // One more decimal fits after digits. 25 lies halfway and goes to the even 2, 35 likewise to
    // 4, but 251 is past the half and goes to 3.
    for (const auto& [surplus, last] : {std::pair{"25", "2"}, {"35", "4"}, {"251", "3"}})
        EXPECT_EQ(Read((digits + surplus).c_str()).ToText(), digits + last);
}
