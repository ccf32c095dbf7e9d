/*
 * Gives a Level small hand-made tracks and checks the ground it makes of them: heights, slopes,
 * lap lines, places to go on after a fall, and colliders. Tests change the fixture's data and pass
 * it to SetLevelData(), after which the level's answers must fit the new track. Positions in the
 * tests are world positions: the course starts at x = 100, so a point at 47 in the data is met at
 * 147. Data that can't be ridden must be refused with the level before it kept.
 */
#include "engine/bodies/RigidBody.h"
#include "engine/bodies/SphereCollider.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/FormatError.h"
#include "game/levels/Level.h"
#include "game/levels/StartLine.h"

#include <algorithm>

#include <gtest/gtest.h>

namespace {

// Both handles are level and 1 m long, so the track is flat at each point and bends between them.
void Add(TrackData& track, float x, float y) {
    track.points.push_back(std::make_shared<TrackPoint>(TrackPoint{{x, y, 0}, {-1, 0, 0}, {1, 0, 0}}));
}

class LevelTest : public testing::Test {
protected:
    // Two laps of 100 m: 40 m of level ground, a steep step up, a steep step down, level ground.
    LevelTest() {
        // LevelData brings points of its own, which would mix with these.
        data.trackData.points.clear();
        // The first element names std::pair, which lets the others be bare braces.
        for (const auto& [x, y] : {std::pair(0, 0), {40, 0}, {44, 3}, {50, 3}, {54, 0}, {100, 0}})
            Add(data.trackData, static_cast<float>(x), static_cast<float>(y));
        data.trackData.laps = 2;
    }

    LevelData data;
    Engine::Application application;
    // Comes after application, since creating a scene object needs one.
    Level& level = Engine::SceneObject::Create("Level").Add<Level>();
};

}  // namespace

TEST_F(LevelTest, KnowsItsGroundAndItsLines) {
    level.SetLevelData(data);
    EXPECT_TRUE(data.trackData.startPoints.empty());  // the caller's level stays as it was
    // Heights lie 0.2 m apart, so 600 m need 3000 steps and one more value for the end. Index 735
    // is 735 * 0.2 = 147 m, on the raised part between 44 and 50.
    ASSERT_EQ(level.heightData().size(), 3001u);      // 100 + 2 * 100 + 300 m
    EXPECT_NEAR(level.heightData()[735], 3, 1e-3);    // x = 147
    EXPECT_NEAR(level.heightScale().x, 0.461574f, 1e-6);
    // 0.5 stands for level ground, more for a rise and less for a fall. 142 lies on the step up
    // and 152 on the step down; outside the course the ground counts as level.
    EXPECT_FLOAT_EQ(level.GetSlope(-5), 0.5f);
    EXPECT_GT(level.GetSlope(142), 0.6f);
    EXPECT_LT(level.GetSlope(152), 0.4f);
    EXPECT_FLOAT_EQ(level.GetSlope(9999), 0.5f);

    EXPECT_EQ(level.startLine().object().transform.position(), Engine::Vector3(100, 0, 0));
    EXPECT_EQ(level.GetNextLapLinePositionX(-1), 100);
    // 100 + 100 - 5 = 195 for the first lap, and 295 for the second, which is the finish.
    EXPECT_EQ(level.GetNextLapLinePositionX(0), 195);
    EXPECT_EQ(level.GetNextLapLinePositionX(1), level.levelData().finishLineWorldPosition());
    EXPECT_EQ(level.GetPreviousLapLinePositionX(1), 195);
    EXPECT_GT(level.endGate()->center.x - level.endGate()->halfSize.x, 295 + 60);

    // The grid is 0.4 m wide and the nearest line wins: 0.3 / 0.4 = 0.75 goes up to 0.4, 0.5 / 0.4
    // = 1.25 goes down to it.
    for (const auto& [x, snapped] : {std::pair(0.1f, 0.0f), {0.3f, 0.4f}, {0.5f, 0.4f}, {0.7f, 0.8f}})
        EXPECT_FLOAT_EQ(Level::SnapToGridPositionX(x), snapped) << x;
}

TEST_F(LevelTest, RacersGoOnWhereTheGroundIsEven) {
    level.SetLevelData(data);
    const Level::RespawnPoint even = level.FindGoodRespawnPosition(130);
    EXPECT_NEAR(even.x, 128.2f, 0.01f);
    EXPECT_EQ(even.safetyMargin, 0);
    // 143 is on the step up, so the racer is put back before its foot at 140 or close to it, with
    // less margin than a full one.
    const Level::RespawnPoint beforeTheStep = level.FindGoodRespawnPosition(143);
    EXPECT_LT(beforeTheStep.x, 141);
    EXPECT_LT(beforeTheStep.safetyMargin, 1);
    const Level::RespawnPoint start = level.FindGoodRespawnPosition(103);
    EXPECT_EQ(start.x, 100);
    EXPECT_EQ(start.safetyMargin, 0);

    // Nobody is put into a wall: he would fall through the earth.
    data.trackData.points.clear();
    for (const auto& [x, y] : {std::pair(0.0f, 0), {1, 0}, {1.2f, 8}, {100, 8}})
        Add(data.trackData, x, static_cast<float>(y));
    level.SetLevelData(data);
    // The wall begins at 101 and the front wheel reaches 2.2 m ahead, so the racer has to stand
    // before 98.8, which is even before the start line at 100.
    EXPECT_LT(level.FindGoodRespawnPosition(100.5f).x + 2.2f, 101);
}

TEST_F(LevelTest, WhoFallsAtAWallGoesOnBehindItOrAMetreInFrontOfIt) {
    constexpr float front = 2.2f;  // from a racer's place to the edge of his front wheel
    // Positive heights are walls to climb, negative ones are drops; both rise or fall within 0.1
    // m, from 150 to 150.1.
    for (const float height : {0.3f, 0.7f, 2.f, 15.f, -0.3f, -3.f, -15.f}) {
        SCOPED_TRACE(height);
        data.trackData.points.clear();
        for (const auto& [x, y] : {std::pair(0.0f, 0.0f), {50, 0}, {50.1f, height}, {100, height}})
            Add(data.trackData, x, y);
        level.SetLevelData(data);
        for (const float fall : {150.2f, 151.f, 153.5f}) {
            EXPECT_GT(level.FindGoodRespawnPosition(fall).x, 150.2f) << fall;
            EXPECT_LT(level.FindGoodRespawnPosition(fall).x, fall + 3) << fall;
        }
        // The place itself must be below 146.9, so that the front wheel ends about a metre before
        // the wall.
        EXPECT_LT(level.FindGoodRespawnPosition(149.8f).x + front, 149.1f);
        const auto behindNext = level.FindPlaceBehindNextWall(148);
        ASSERT_TRUE(behindNext);
        EXPECT_GT(behindNext->x, 150.2f);
        // From 140 the wall is 10 m away and does not count as the next one to get over.
        EXPECT_FALSE(level.FindPlaceBehindNextWall(140));
    }

    // A table that is too short to go on from it.
    data.trackData.points.clear();
    for (const auto& [x, y] : {std::pair(0.0f, 0), {50, 0}, {50.1f, 2}, {53.5f, 2}, {53.6f, 0}, {100, 0}})
        Add(data.trackData, x, static_cast<float>(y));
    level.SetLevelData(data);
    const auto behindTable = level.FindPlaceBehindNextWall(149);
    ASSERT_TRUE(behindTable);
    // The top runs from 150.1 to 153.5, just 3.4 m, so the search has to go on past the drop at
    // its end.
    EXPECT_GT(behindTable->x, 153.6f);
}

TEST_F(LevelTest, RejectsWhatNobodyCanRide) {
    level.SetLevelData(data);
    const auto rejects = [&](auto change) {
        // Changes through a point's pointer must stay in this copy: data is loaded again at the
        // end of the test and would otherwise carry the NaN with it.
        LevelData broken = data;
        change(broken.trackData);
        EXPECT_THROW(level.SetLevelData(broken), Engine::FormatError);
    };
    rejects([](TrackData& track) { track.points.resize(1); });
    rejects([](TrackData& track) { track.points.clear(); });
    rejects([](TrackData& track) { std::swap(track.points[1], track.points[2]); });
    rejects([](TrackData& track) { track.points.back()->position.x = NAN; });
    rejects([](TrackData& track) { track.laps = 0; });
    rejects([](TrackData& track) { track.laps = 2'000'000'000; });
    rejects([](TrackData& track) { track.points[2]->position.y = 1e5f; });
    // Neither number is extreme by itself, but 60 m a lap add up to 99 * 60 = 5940 m.
    rejects([](TrackData& track) {
        track.points.back()->position.y = 60;
        track.laps = 99;
    });
    EXPECT_NEAR(level.GetElevation(147), 3, 1e-3);  // the level before it stays

    // Heights that a file brings along say nothing.
    data.trackData.AddExtents();
    data.trackData.BuildCache(0.2f);
    // Filled after the cache is built, so the array has the right size and nothing but its values
    // is wrong. A level that took them over would answer 1e6 instead of 3.
    std::ranges::fill(data.trackData.cachedHeights, 1e6f);
    level.SetLevelData(data);
    EXPECT_NEAR(level.GetCachedElevation(147), 3, 1e-3);
}

TEST_F(LevelTest, BodiesFallOnTheTrackAndOnTheArch) {
    data.trackData.points.back()->position.x = 800;
    data.trackData.laps = 1;
    // The finish is at 100 + 800 + 700 = 1600, while the lap ends at 900. The ball dropped 30 m
    // behind the finish shows that the ground goes on that far: in 1.5 s of free fall it would be
    // some 10 m below.
    data.trackData.lapOffset = 700;  // the finish lies behind the end of the course
    level.SetLevelData(data);
    const auto drop = [](const Engine::Vector3& place) {
        Engine::SceneObject& ball = Engine::SceneObject::Create("Ball");
        ball.transform.SetPosition(place);
        ball.Add<Engine::SphereCollider>().radius = 0.1f;
        auto& body = ball.Add<Engine::RigidBody>();
        body.velocity.z = place.z > 0 ? 3 : 0;
        return &body;
    };
    const auto* onTrack = drop({147, 5, 1});  // rolls towards the edge
    const auto* onArch = drop({100, 6, -1});
    const auto* inFinish = drop({level.levelData().finishLineWorldPosition() + 30, 1, 0});
    application.RunFor(1.5);
    EXPECT_GT(inFinish->object().transform.position().y, 0);
    // The raised part is 3 m high there, so a ball that is still on it has its centre at about
    // 3.1. One that had rolled off the edge would be far lower.
    EXPECT_GT(onTrack->object().transform.position().y, 3);
    // The arch stands at the start line, and the ball's centre rests one radius, 0.1 m, above its
    // top.
    EXPECT_NEAR(onArch->object().transform.position().y, 4.62f, 0.05f);
}
