#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Landscape.h"
#include "game/levels/Level.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// A track with a single hill, 10 m high, at x = 150.
class LandscapeTest : public testing::Test {
protected:
    LandscapeTest() {
        LevelData data;
        const TrackPoint top{{50, 10, 0}, {-8, 0, 0}, {8, 0, 0}};
        data.trackData.points.insert(data.trackData.points.begin() + 1, std::make_shared<TrackPoint>(top));
        level.SetLevelData(data);
        landscape.emplace(level);
    }

    // A square tile of 10 x 10 m that lies flat at a height; with water 1 m higher on its right half.
    static MeshData MakeTile(float height, bool hasWater) {
        MeshData tile;
        const auto add = [&](float left, float right, float y) {
            const auto first = static_cast<uint32_t>(tile.positions.size());
            for (const float x : {left, right})
                for (const float z : {0.0f, 10.0f}) tile.positions.emplace_back(x, y, z);
            tile.parts.push_back({first, first + 1, first + 2, first + 2, first + 1, first + 3});
        };
        tile.parts.clear();
        add(0, 10, height);
        if (hasWater) add(5, 10, height + 1);
        tile.normals.assign(tile.positions.size(), {0, 1, 0});
        tile.uvs.assign(tile.positions.size(), {0, 0});
        return tile;
    }

    Application application;
    Level& level = SceneObject::Create("Level").Add<Level>();
    std::optional<Landscape> landscape;
};

}  // namespace

TEST_F(LandscapeTest, FollowsTheTrackAndFlattensBehindIt) {
    MeshData line;  // from the track into the depth
    for (const float depth : {-2.0f, 0.0f, 2.0f, 10.0f, 40.0f, 400.0f})
        line.positions.emplace_back(0, 0.5f, depth);
    line.normals.assign(line.positions.size(), {0, 1, 0});
    line.uvs.assign(line.positions.size(), {0, 0});
    const MeshData top = landscape->Bend(line, 150), slope = landscape->Bend(line, 130);
    for (int i = 0; i < 3; ++i) {
        EXPECT_NEAR(top.positions[i].y, 10.5f, 0.01f);
        EXPECT_NEAR(slope.positions[i].y, level.GetCachedElevation(130) + 0.5f, 0.01f);
        EXPECT_LT(slope.normals[i].x, -0.2f);  // leans back from the hill
    }
    for (int i = 3; i < 6; ++i) EXPECT_LT(top.positions[i].y, top.positions[i - 1].y - 0.3f);
    EXPECT_GT(top.normals[3].z, 0.1f);  // falls into the depth
    EXPECT_NEAR(slope.normals[5].y, 1, 0.01f);
}

TEST_F(LandscapeTest, KnowsWhereThingsCanStand) {
    EXPECT_FALSE(landscape->HeightAt(20, 1));
    landscape->AddRelief(MakeTile(2, true));
    EXPECT_NEAR(landscape->HeightAt(21, 1).value_or(0), 2, 0.001f);
    EXPECT_NEAR(landscape->HeightAt(-9, 1).value_or(0), 2, 0.001f);  // tiles repeat both ways
    EXPECT_NEAR(landscape->HeightAt(151, 1).value_or(0), 12, 0.1f);
    EXPECT_FALSE(landscape->HeightAt(27, 1));  // water
    EXPECT_FALSE(landscape->HeightAt(21, 11));
    landscape->AddRelief(MakeTile(5, false));  // covers the first one and its water
    EXPECT_NEAR(landscape->HeightAt(27, 1).value_or(0), 5, 0.001f);
}
