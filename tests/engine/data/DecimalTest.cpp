#include "engine/data/Decimal.h"

#include <stdexcept>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

Decimal Read(const char* text) {
    return Decimal::Parse(text).value();
}

}  // namespace

TEST(Decimal, CalculatesExactly) {
    EXPECT_EQ((Read("0.1") + Read("0.20")).ToText(), "0.30");
    EXPECT_EQ((Read("1.5") - 2).ToText(), "-0.5");
    EXPECT_EQ((Read("12.5") * Read("-0.04")).ToText(), "-0.500");
    EXPECT_EQ((Decimal(1) / 8).ToText(), "0.125");
    EXPECT_EQ((Decimal(2) / 3).ToText(), "0.6666666666666666666666666667");
    EXPECT_EQ((Decimal(20000) / -3).ToText(), "-6666.666666666666666666666667");
    EXPECT_EQ((Decimal(50) / 100 * Decimal(25) / 100 * 100 / 4).Round(2).ToText(), "3.12");
    EXPECT_EQ(Read("1.50"), Read("1.5"));
    EXPECT_LT(Read("-0.01"), 0);
    EXPECT_THROW(Decimal(1) / 0, std::domain_error);
    EXPECT_THROW(Read("1000000000000000") * 10000000000000, std::overflow_error);
}

TEST(Decimal, RoundsHalvesToTheEvenNeighbour) {
    for (const auto& [text, rounded] : {std::pair{"3.125", "3.12"},
                                        {"3.135", "3.14"},
                                        {"-3.125", "-3.12"},
                                        {"3.1251", "3.13"},
                                        {"3.1", "3.1"}})
        EXPECT_EQ(Read(text).Round(2).ToText(), rounded);
}

TEST(Decimal, ReadsTextsAndDoubles) {
    for (const char* text : {"0", "-12.50", "0.0000000000000000000000000001", "9999999999999999999999999999"})
        EXPECT_EQ(Read(text).ToText(), text);
    for (const char* text : {"", "-", ".", "1,5", "1e5", " 1", "1.2.3", "10000000000000000000000000000"})
        EXPECT_FALSE(Decimal::Parse(text)) << text;
    for (const auto& [value, text] : {std::pair{0.1 + 0.2, "0.3"},
                                      {-150.0, "-150"},
                                      {1e-7, "0.0000001"},
                                      {2e20, "200000000000000000000"}})
        EXPECT_EQ(Decimal::FromDouble(value).ToText(), text);
    EXPECT_EQ(Read("-12.50").ToDouble(), -12.5);
}
