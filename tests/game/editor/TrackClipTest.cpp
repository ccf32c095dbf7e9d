/*
 * Checks the arithmetic beneath the track editor on one small track: laps, splitting and merging
 * of points, clips cut from a stretch, their seams and their mirror image. A point holds a place,
 * two handles relative to it and the surface that runs from there to the next point. Hills builds
 * the track afresh, and PlacesOf reduces points to their x so that whole lists can be compared.
 * Elevations are compared as well, since points may come and go while the curve stays.
 */
#include "game/editor/Change.h"
#include "game/editor/TrackUtil.h"

#include <cmath>

#include <gtest/gtest.h>

using namespace LevelEditor;
using Engine::Rect;
using Engine::Vector3;

namespace {

// A lap of 50 m that ends 3 m higher, with a hill and 10 m of sand.
TrackData Hills() {
    // A new TrackData already has points of its own; left in, they would mix with the five below.
    TrackData track;
    track.points.clear();
    const auto add = [&](float x, float y, TrackMaterial material = TrackMaterial::Dirt) {
        const TrackPoint point{{x, y, 0}, {-3, -1, 0}, {3, 1, 0}, material};
        track.points.push_back(std::make_shared<TrackPoint>(point));
    };
    add(0, 0);
    add(20, 6);
    add(30, 2, TrackMaterial::Sand);
    add(40, -2);
    add(50, 3);
    return track;
}

std::vector<float> PlacesOf(const TrackPoints& points) {
    std::vector<float> places;
    for (const auto& point : points) places.push_back(point->position.x);
    return places;
}

using Places = std::vector<float>;

}  // namespace

TEST(TrackUtilTest, LapsLieBehindAndAboveEachOther) {
    TrackData track = Hills();
    track.laps = 2;
    // A lap is 50 m, so 49.9 is still lap 0 and 50 begins lap 1. Before the start it stays 0, and
    // 130 gives 2 although the track has just laps 0 and 1.
    const std::pair<float, int> laps[] = {{-5, 0}, {0, 0}, {49.9f, 0}, {50, 1}, {60, 1}, {130, 2}};
    for (const auto& [x, lap] : laps) EXPECT_EQ(TrackUtil::GetLapFromPosition(track, x), lap) << x;
    EXPECT_EQ(TrackUtil::ToLocalLapX(track, 60), 10);
    EXPECT_EQ(TrackUtil::ToWorldX(track, 10, 1), 60);
    // Two laps on, the ground lies 2 * 3 m higher, so a height of 7 is 1 within the lap.
    EXPECT_EQ(TrackUtil::ToLocalLapY(track, 7, 2), 1);
    EXPECT_EQ(TrackUtil::ToWorldY(track, 1, 2), 7);
}

TEST(TrackUtilTest, PointsComeAndGoWithoutAnybodySeeingIt) {
    const TrackData before = Hills();
    TrackData track = before;
    for (const float x : {3.f, 3.4f, 11.f, 25.f, 25.2f, 44.f, 49.8f})
        EXPECT_NEAR(TrackUtil::SplitCurve(track.points, x)->position.x, x, 0.001f);
    EXPECT_EQ(TrackUtil::SplitCurve(track.points, 51), nullptr);
    // Five points and seven splits; the one at 51 lay past the end and added nothing.
    ASSERT_EQ(track.points.size(), 12u);
    EXPECT_EQ(track.GetMaterial(33), TrackMaterial::Sand);
    for (float x = 0; x <= 50; x += 0.1f)
        ASSERT_NEAR(track.GetElevation(x), before.GetElevation(x), 0.01f) << x;

    // The result tells whether a point was removed, which is why a second pass returns false.
    EXPECT_TRUE(TrackUtil::RemoveRedundantTrackPoints(track, 0.01f));
    EXPECT_EQ(PlacesOf(track.points), (Places{0, 20, 30, 40, 50}));
    for (float x = 0; x <= 50; x += 0.1f)
        ASSERT_NEAR(track.GetElevation(x), before.GetElevation(x), 0.02f) << x;
    EXPECT_FALSE(TrackUtil::RemoveRedundantTrackPoints(track, 0.01f));
}

TEST(TrackUtilTest, WhereTheSurfaceChangesAPointStays) {
    TrackData track;
    // The new point bends nothing, but mud begins there, so it must stay. Once the first point is
    // mud too, it marks no change and can go.
    TrackUtil::SplitCurve(track.points, 50)->material = TrackMaterial::Mud;
    EXPECT_FALSE(TrackUtil::RemoveRedundantTrackPoints(track, 0.01f));
    track.points[0]->material = TrackMaterial::Mud;
    EXPECT_TRUE(TrackUtil::RemoveRedundantTrackPoints(track, 0.01f));
}

TEST(TrackClipTest, IsCutBetweenPointsOfTheTrackOrNewOnes) {
    const TrackData track = Hills();
    const auto margins = [&](float left, float right) {
        return PlacesOf(TrackClip::CreateFromTrackWithMargins(track, {left, 0, right - left, 0}).trackPoints);
    };
    EXPECT_EQ(margins(22, 28), (Places{20, 30}));
    // 20.05 counts as the point at 20, and 30 is a point itself, so both edges take the next point
    // outward, 0 and 40. Edges between points, such as 22 and 28, need just the points around
    // them.
    EXPECT_EQ(margins(20.05f, 30), (Places{0, 20, 30, 40}));
    EXPECT_EQ(margins(0, 50), (Places{0, 20, 30, 40, 50}));

    // An edge within 0.1 m of a point is that point; the area snaps to it and rises to hold both ends.
    const TrackClip clip = TrackClip::CreateFromTrack(track, {20.06f, 4, 15, 1});
    ASSERT_EQ(clip.trackPoints.size(), 3u);
    EXPECT_EQ(clip.selectedArea.left(), 20);
    EXPECT_EQ(clip.selectedArea.top(), 6);
    EXPECT_NEAR(clip.absoluteRight(), 35.06f, 0.001f);
    // The handles that point out of the clip are cut to 0.1 m; the inner ones keep the shape of
    // the track.
    EXPECT_NEAR(glm::length(clip.trackPoints.front()->controlLocalLeft), 0.1f, 1e-5);
    EXPECT_NEAR(glm::length(clip.trackPoints.back()->controlLocalRight), 0.1f, 1e-5);
    for (float x = 20; x < 35; x += 0.5f)
        ASSERT_NEAR(clip.GetElevation(x), track.GetElevation(x), 0.01f) << x;
    EXPECT_EQ(clip.GetElevation(0), 6);
    // The new point at 35.06 belongs to the clip alone.
    EXPECT_EQ(track.points.size(), 5u);
}

TEST(TrackClipTest, TheNearestPointIsWithinATenthOfAMetre) {
    TrackClip clip;
    for (const float x : {2.f, 2.125f, 6.f}) clip.AddTrackPoint({{x, 0, 0}, {-1, 0, 0}, {1, 0, 0}});
    EXPECT_EQ(TrackClip::GetPointAtPos(clip.trackPoints, 2.0625f),
              clip.trackPoints[1]);  // as near as the first
    EXPECT_EQ(TrackClip::GetPointAtPos(clip.trackPoints, 2.03f), clip.trackPoints[0]);
    // The point at 6 is 0.125 m away, just too far.
    EXPECT_EQ(TrackClip::GetPointAtPos(clip.trackPoints, 5.875f), nullptr);
    EXPECT_EQ(clip.EnsureTrackPointAt(-4), clip.trackPoints.front());
    EXPECT_EQ(clip.EnsureTrackPointAt(9), clip.trackPoints.back());
    EXPECT_NEAR(clip.EnsureTrackPointAt(4)->position.x, 4, 0.001f);
    EXPECT_EQ(TrackClip().EnsureTrackPointAt(4), nullptr);
}

TEST(TrackClipTest, TakesOnlyTheSurfacesOfAStretchWhenTold) {
    TrackClip clip;
    clip.AddCopiesOfTrackPoints(Hills().points, true);
    // The point at 20 is dirt like the one before it and is left out. The one at 50 repeats dirt
    // too, but stays as the end of the stretch.
    EXPECT_EQ(PlacesOf(clip.trackPoints), (Places{0, 30, 40, 50}));
}

TEST(TrackClipTest, RoundedHandlesAreShortHoweverSteepTheCurveIs) {
    TrackPoint point{{0, 0, 0}, {-3, 1, 0}, {0.03f, 30, 0}};
    // The left handle turns opposite to the right one, which is nearly upright, and gets a length
    // of 0.1 m.
    TrackClip::MakeRoundedLeftControlPoint(point);
    EXPECT_NEAR(glm::distance(point.controlLocalLeft, Vector3(0, -0.1f, 0)), 0, 0.001f);
    point.controlLocalLeft = Vector3(0);
    // A left handle of no length gives no direction, so the right one lies flat.
    TrackClip::MakeRoundedRightControlPoint(point);
    EXPECT_EQ(point.controlLocalRight, Vector3(0.1f, 0, 0));
}

TEST(TrackClipTest, OnlySeamsKeepAStepAwayFromTheTrackBesideIt) {
    const auto places = [](Change::EdgeHandlingMode mode) {
        Change change{{20, 0, 10, 0}, TrackClip({20, 0, 10, 0}), mode};
        for (const float x : {20.f, 30.f}) change.clipAfter.AddTrackPoint({{x, 9, 0}, {-1, 0, 0}, {1, 0, 0}});
        TrackData track = Hills();
        change.DoOnTrackData(track);
        return PlacesOf(track.points).size();
    };
    EXPECT_EQ(places(Change::EdgeHandlingMode::DoNothing), 5u);
    // The points at 20 and 30 are replaced in both modes. Here two more hold the old ground at the
    // seams, where the clip lies at 9 m and the track at 6 and 2 m.
    EXPECT_EQ(places(Change::EdgeHandlingMode::Disjoint), 7u);
}

TEST(TrackClipTest, MirrorsItsShapeAndItsSurfaces) {
    const TrackData track = Hills();
    const TrackClip clip = TrackClip::CreateFromTrack(track, {20, 0, 30, 0});
    TrackClip mirrored = clip;
    mirrored.Flip();
    EXPECT_EQ(PlacesOf(mirrored.trackPoints), (Places{20, 30, 40, 50}));
    for (float x = 20; x <= 50; x += 0.5f)
        ASSERT_NEAR(mirrored.GetElevation(x), clip.GetElevation(70 - x), 0.01f) << x;
    // Sand lay from 30 to 40 m, and what follows the stretch stays as it is.
    const TrackMaterial materials[] = {TrackMaterial::Dirt, TrackMaterial::Sand, TrackMaterial::Dirt,
                                       TrackMaterial::Dirt};
    // A surface belongs to the point where it begins, so it cannot just move along with its point:
    // the one from 40 now stands at 30, where the sand begins after mirroring.
    for (size_t i = 0; i < 4; ++i) EXPECT_EQ(mirrored.trackPoints[i]->material, materials[i]) << i;
    EXPECT_EQ(mirrored.GetMaterialSwitchPoints().size(), 2u);
}
