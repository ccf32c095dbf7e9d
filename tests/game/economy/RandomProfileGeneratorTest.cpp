/*
 * Checks the made-up names and pictures of opponents. The generator goes through its first names
 * without repeating one until all are used, and keeps its place in the device's preferences, so
 * that a new generator or a new run carries on from there. The last test looks at a separate fixed
 * list of names.
 */
#include "engine/core/Application.h"
#include "game/economy/RandomProfileGenerator.h"
#include "game/economy/VersusBotNames.h"
#include "tests/TemporaryFolder.h"

#include <cctype>
#include <set>

#include <gtest/gtest.h>

namespace {

// Has to agree with the generator's own list: when names are added or removed there, this number
// changes too.
constexpr size_t numFirstNames = 191;

std::vector<std::string> FirstNames(size_t count) {
    std::vector<std::string> names;
    while (names.size() < count) {
        // Takes a new generator for each name, so the place in the list has to pass from one to
        // the next.
        const std::string name = RandomProfileGenerator().NextName();
        names.push_back(name.substr(0, name.find(' ')));
    }
    return names;
}

}  // namespace

TEST(RandomProfileGenerator, GoesThroughAllFirstNamesOverTheRunsOfADevice) {
    const TemporaryFolder folder;
    std::vector<std::string> names;
    // Three runs take 100, 91 and 191 names. The first two together use each name once, and the
    // third repeats them in the same order.
    for (const size_t count : {size_t{100}, numFirstNames - 100, numFirstNames}) {
        const Engine::Application device({.dataFolder = folder.path});
        const auto next = FirstNames(count);
        names.insert(names.end(), next.begin(), next.end());
        RandomProfileGenerator().Save();
    }
    const auto second = names.begin() + numFirstNames;
    EXPECT_EQ(std::set(names.begin(), second).size(), numFirstNames);
    EXPECT_TRUE(std::equal(names.begin(), second, second));
}

TEST(RandomProfileGenerator, WritesEachPartOfANameWithACapital) {
    const Engine::Application device;
    RandomProfileGenerator generator;
    for (int i = 0; i < 1000; ++i) {
        const std::string name = generator.NextName();
        for (size_t blank = name.find(' '); blank != name.npos; blank = name.find(' ', blank + 1))
            EXPECT_FALSE(std::islower(static_cast<unsigned char>(name.at(blank + 1)))) << name;
    }
}

TEST(RandomProfileGenerator, LeavesTheSharedNumbersAndCopesWithOtherVersions) {
    Engine::Application device;
    device.preferences.SetInt("random_profile_seed", 5);
    // These numbers may come from a version with longer lists; 1000 is far beyond the 191 first
    // names.
    device.preferences.SetInt("random_profile_first_name", 1000);
    device.preferences.SetInt("random_profile_picture", 98);
    // A copy taken before the generator is made. If both then give the same number, the generator
    // has drawn nothing from the shared source.
    Engine::Random expected = device.random;
    RandomProfileGenerator generator;
    EXPECT_EQ(device.random.Int(0, 1000000), expected.Int(0, 1000000));
    EXPECT_NE(generator.NextName(), "");
    for (int i = 0; i < 9; ++i) EXPECT_EQ(generator.NextPicture(), nullptr);
}

TEST(VersusBotNames, FitTheRulesForNames) {
    std::set<std::string_view> all;
    for (const std::string_view name : VersusBotNames::names()) {
        all.insert(name);
        EXPECT_TRUE(name.size() >= 3 && name.size() <= 15) << name;
    }
    // The set drops repeated names, so one double would make the count fall short.
    EXPECT_EQ(all.size(), 978u);
}
