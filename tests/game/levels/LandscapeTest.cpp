#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "game/levels/Landscape.h"
#include "game/levels/Level.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>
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

    static glm::mat4 At(float x) { return glm::translate(glm::mat4(1), Vector3(x, 0, 0)); }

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
    const MeshData top = landscape->Bend(line, At(150)), slope = landscape->Bend(line, At(130));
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
    EXPECT_FALSE(landscape->ReliefAt(20, 1));
    landscape->AddRelief(MakeTile(2, true));
    EXPECT_NEAR(landscape->ReliefAt(21, 1).value_or(0), 2, 0.001f);
    EXPECT_NEAR(landscape->ReliefAt(-9, 1).value_or(0), 2, 0.001f);  // tiles repeat both ways
    EXPECT_FALSE(landscape->ReliefAt(27, 1));                        // water
    EXPECT_FALSE(landscape->ReliefAt(21, 11));
    landscape->AddRelief(MakeTile(5, false));  // covers the first one and its water
    EXPECT_NEAR(landscape->ReliefAt(27, 1).value_or(0), 5, 0.001f);
}

TEST_F(LandscapeTest, ThrowsShadowsByWhatIsSteeperThanTheLight) {
    // Land that rises gently at x = 10 and falls steeply at x = 20.
    MeshData land;
    for (int x = 0; x <= 40; ++x)
        for (const float z : {0.0f, 5.0f})
            land.positions.emplace_back(
                x, std::clamp(static_cast<float>(x - 10) / 2, 0.0f, x > 20 ? 0 : 5.0f), z);
    for (uint32_t i = 0; i + 3 < land.positions.size(); i += 2)
        for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) land.parts[0].push_back(i + corner);

    const Mesh shadow(Landscape::ShadowOf(land, Normalize(Vector3(1, -1, 0))));
    ASSERT_FALSE(shadow.data().positions.empty());
    EXPECT_EQ(shadow.bounds().max.y, 5);  // the edge over which the light goes
    EXPECT_GT(shadow.bounds().min.x, 14);
    EXPECT_LT(shadow.bounds().max.x, 27);
    EXPECT_TRUE(Landscape::ShadowOf(land, {0, -1, 0}).positions.empty());

    for (Vector3& place : land.positions) place.y *= 20'000;
    EXPECT_FALSE(Landscape::ShadowOf(land, Normalize(Vector3(1, -1, 0))).positions.empty());
}
