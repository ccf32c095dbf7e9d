/*
 * Checks how remote values are read from a JSON file: the owner's file wins over the shipped
 * values, and a malformed line costs only itself.
 */
#include "engine/core/Log.h"
#include "server/RemoteValues.h"
#include "tests/TemporaryFolder.h"

#include <fstream>

#include <gtest/gtest.h>

using BackEnd::RemoteValues;

TEST(RemoteValues, ThoseOfTheOwnerComeBeforeTheOthers) {
    const TemporaryFolder folder;
    RemoteValues values(relative(folder.path));
    const auto shipped = values.Give();
    std::ofstream(folder.path / "RemoteConfiguration.json") << R"({"career_number_of_players": "4"})";
    // The file appears after the object was made and already asked once, so Give has to notice it
    // without a restart.
    EXPECT_EQ(values.Give().at("career_number_of_players"), "4");
    EXPECT_EQ(values.Give().size(), shipped.size());
}

TEST(RemoteValues, ASlipCostsNoMoreThanItsLineWhichTheLogNames) {
    const TemporaryFolder folder;
    const auto file = folder.path / "values";
    std::string log;
    Engine::Log::SetCallback([&](const Engine::Log::Entry& entry) { log += entry.message + "\n"; });
    const auto read = [&](const std::string& second, const std::string& third) {
        log.clear();
        std::ofstream(file) << "{\n\"a\": \"1\",\n" + second + "\n" + third + "\n}\n";
        std::string names;
        for (const auto& [name, value] : RemoteValues::Read(file)) names += name + value;
        return names;
    };
    EXPECT_EQ(read(R"("b": "2",)", R"("c": "3")"), "a1b2c3");
    EXPECT_EQ(log, "");
    EXPECT_EQ(read(R"("b": "2")", R"("c": "3")"), "a1b2c3");
    EXPECT_NE(log.find("line 4"), log.npos) << log;
    EXPECT_EQ(read(R"("b": "2",)", R"("c": "3",)"), "a1b2c3");
    for (const char* slip : {R"("b: "2",)", R"("b": 2,)", R"("b" "2",)"}) {
        EXPECT_EQ(read(slip, R"("c": "3")"), "a1c3") << slip;
        EXPECT_NE(log.find("line 3 is left out"), log.npos) << log;
    }
    // The callback refers to the local log, so it must be gone before that is.
    Engine::Log::SetCallback({});
}
