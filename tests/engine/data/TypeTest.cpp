/*
 * Checks the helpers that turn types and enum values into names, and a map that keeps the order of
 * insertion. Nothing here needs an Application or a file.
 */
#include "engine/data/Describe.h"
#include "engine/data/Enum.h"
#include "engine/data/OrderedMap.h"
#include "engine/data/TypeName.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct Lamp {
    // The numbers run against the order of declaration, which shows that ValuesOf follows the
    // latter.
    enum class State { Off = 3, On = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(State, Off, On)
};

}  // namespace

TEST(Enum, KnowsItsNames) {
    EXPECT_EQ(NameOf(Lamp::State::On), "On");
    // A value without a name is told by its number.
    EXPECT_EQ(NameOf(static_cast<Lamp::State>(7)), "7");
    EXPECT_EQ(ParseEnum<Lamp::State>("Off"), Lamp::State::Off);
    EXPECT_EQ(ParseEnum<Lamp::State>("off"), std::nullopt);
    EXPECT_EQ(ValuesOf<Lamp::State>(), (std::vector{Lamp::State::Off, Lamp::State::On}));
}

TEST(TypeName, TellsNamespaces) {
    EXPECT_EQ((TypeName<OrderedMap<int, int>>()), "Engine::OrderedMap<int, int>");
    EXPECT_EQ((ShortTypeName<OrderedMap<int, std::string>>()).substr(0, 10), "OrderedMap");
}

TEST(OrderedMap, KeepsTheOrderOfItsKeys) {
    OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
    // Held across insertions and an erase, so elements must not move in memory.
    int& a = map.at("a");
    map["d"] = 4;
    // A new value for "c" keeps its place, whereas "b", erased and set again, goes to the end.
    map["c"] = 5;
    map.erase("b");
    map["b"] = 6;
    a = 7;

    const auto copy = map;
    const auto moved = std::move(map);
    std::string order;
    for (const auto& [key, value] : copy) order += key + std::to_string(value);
    EXPECT_EQ(order, "c5a7d4b6");
    EXPECT_EQ(copy, moved);
    EXPECT_EQ(copy.find("a")->second, 7);
    EXPECT_FALSE(copy.contains("e"));
    EXPECT_THROW(copy.at("e"), std::out_of_range);
}
