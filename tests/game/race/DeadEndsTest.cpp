/*
 * Checks the search for places on a track from which a bike can't get out. A helper loads level
 * data into a Level within an application of its own and returns what DeadEnds::Find reports. One
 * test uses a made-up hollow that differs just in its material; the other goes through the level
 * files on disk and expects no dead ends.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DeadEnds.h"

#include <filesystem>
#include <string>

#include <gtest/gtest.h>

namespace {

// The level lives no longer than the application here, so only the list of places is handed out.
std::vector<float> FindDeadEnds(const LevelData& data, double bike, float spacing) {
    const Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(data);
    return DeadEnds::Find(level, bike, spacing);
}

}  // namespace

TEST(DeadEnds, AreHollowsThatNobodyClimbsOutOf) {
    using Kind = TrackObstacle::Kind;
    const auto hollow = [](TrackMaterial material) {
        // A hill of height -5 is a hollow. It starts after 40 of straight track and is 26 long, so
        // dead ends have to lie between 40 and 66.
        LevelData data;
        data.trackData = TrackGenerator::Build({{.kind = Kind::Straight, .length = 40},
                                                {Kind::Hill, 26, -5, material},
                                                {.kind = Kind::Straight, .length = 40}},
                                               1);
        return data;
    };
    EXPECT_TRUE(FindDeadEnds(hollow(TrackMaterial::Dirt), 0, 4).empty());
    const std::vector<float> places = FindDeadEnds(hollow(TrackMaterial::Mud), 0, 4);
    ASSERT_FALSE(places.empty());
    EXPECT_GT(places.front(), 40);
    EXPECT_LT(places.back(), 66);
}

// On the strongest bike, which falls most; `./tool inspect` looks closer, and at all bikes.
class DeadEndsOfLevels : public testing::TestWithParam<const char*> {};

TEST_P(DeadEndsOfLevels, AreNone) {
    // This is the beginning of file names, not a folder: for "Data/zone1-" the folder Data is
    // listed and other names are skipped. A prefix ending in a slash takes the whole folder.
    const std::filesystem::path names =
        Engine::Application::Options().assetsFolder / "data/Levels" / GetParam();
    int levels = 0;
    for (const auto& file : std::filesystem::directory_iterator(names.parent_path())) {
        if (!file.path().string().starts_with(names.string())) continue;
        const LevelData data = LevelDataFormat::ReadShipped(nullptr, Engine::ReadFile(file.path()));
        // Comparing with an empty list, rather than asking for empty(), makes a failure print the
        // places.
        EXPECT_EQ(FindDeadEnds(data, 1, 16), std::vector<float>()) << file.path().filename();
        ++levels;
    }
    // Without this, a prefix that matches no file would pass unnoticed.
    EXPECT_GT(levels, 0);
}

INSTANTIATE_TEST_SUITE_P(Game, DeadEndsOfLevels,
                         testing::Values("Data/zone1-", "Data/zone2-", "Data/zone3-", "Data/zone4-",
                                         "Data/zone5-", "Data/zone6-", "Built/Data/"));
