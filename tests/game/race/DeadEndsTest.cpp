#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackGenerator.h"
#include "game/race/DeadEnds.h"

#include <gtest/gtest.h>

namespace {

std::vector<float> FindDeadEnds(const LevelData& data, double bike) {
    const Engine::Application application;
    auto& level = Engine::SceneObject::Create("Level").Add<Level>();
    level.SetLevelData(data);
    return DeadEnds::Find(level, bike, 4);
}

}  // namespace

TEST(DeadEnds, AreHollowsThatNobodyClimbsOutOf) {
    using Kind = TrackObstacle::Kind;
    const auto hollow = [](TrackMaterial material) {
        LevelData data;
        data.trackData = TrackGenerator::Build({{.kind = Kind::Straight, .length = 40},
                                                {Kind::Hill, 26, -5, material},
                                                {.kind = Kind::Straight, .length = 40}},
                                               1);
        return data;
    };
    EXPECT_TRUE(FindDeadEnds(hollow(TrackMaterial::Dirt), 0).empty());
    const std::vector<float> places = FindDeadEnds(hollow(TrackMaterial::Mud), 0);
    ASSERT_FALSE(places.empty());
    EXPECT_GT(places.front(), 40);
    EXPECT_LT(places.back(), 66);
}

// Those with the deepest mud and the steepest ramps; `./tool stuck` looks at all.
TEST(DeadEnds, AreNotOnTheHardestTracksOfTheGame) {
    const auto folder = Engine::Application::Options().assetsFolder / "data/Levels/Data";
    for (const char* id : {"zone1-05", "zone2-09", "zone4-08", "zone5-01", "zone5-12", "zone6-03"}) {
        const std::string file = Engine::ReadFile(folder / (std::string(id) + ".data.qrux"));
        const LevelData data = LevelDataFormat::ReadShipped(nullptr, file);
        for (const double bike : {0.0, 1.0}) EXPECT_EQ(FindDeadEnds(data, bike), std::vector<float>()) << id;
    }
}
