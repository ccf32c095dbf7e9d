/*
 * Tries three developer aids: stepping through a recorded animation, resetting a transform without
 * moving its children, and finding track points that lie on each other. The first works through
 * the buttons of a scene, the second through a component that does its work in the next frame, and
 * the third through a plain function call.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/math/Quaternion.h"
#include "game/developer/aids/AnimatorRecorder.h"
#include "game/developer/aids/DebugGraphicsUtils.h"
#include "game/developer/aids/ResetTransformButKeepChildrenInWorld.h"
#include "game/levels/TrackData.h"
#include "tests/flows/Hand.h"

#include <algorithm>

#include <gtest/gtest.h>

using namespace Engine;

TEST(Aids, ARecordedMotionCanBeSeenFrameByFrame) {
    Application application;
    Resources::Load<Template>("Scenes/Aids")->Instantiate();
    const Transform& ball = FindInScenes<AnimatorRecorder>()->animator->object().FindChild("Ball")->transform;
    // The ball's height in each of the 60 frames is kept, to recognise the frame that playback
    // shows later.
    std::vector<float> heights;
    for (int frame = 0; frame < 60; ++frame) {
        application.RunFrame();
        heights.push_back(ball.localPosition().y);
    }
    ASSERT_GT(heights.back(), 0);
    Hand::Click("Bar/Pause");
    // Three steps back and one forward end two frames before the one where playback began.
    for (const char* button : {"Prev", "Prev", "Next", "Prev"})
        Hand::Click(std::string("Playback/") + button);
    const float shown = ball.localPosition().y;
    application.RunFor(0.2);
    EXPECT_EQ(ball.localPosition().y, shown) << "it stands still";
    // The shown height must belong to some recorded frame; which one is left open, and 0.01 allows
    // for rounding.
    EXPECT_TRUE(std::ranges::any_of(heights, [&](float height) { return std::abs(height - shown) < 0.01f; }));
    // A second click on Pause lets the motion go on.
    Hand::Click("Bar/Pause");
    application.RunFor(0.2);
    EXPECT_NE(ball.localPosition().y, shown);
}

TEST(Aids, AnObjectIsPutRightBelowWhatStandsOnIt) {
    Application application;
    SceneObject &parent = SceneObject::Create(""), &moved = SceneObject::Create("", &parent);
    parent.transform.SetPosition({5, 0, 0});
    moved.transform.SetLocalPosition({1, 2, 3});
    moved.transform.SetLocalRotation(AngleAxis(90, {0, 0, 1}));
    SceneObject& child = SceneObject::Create("", &moved);
    child.transform.SetLocalPosition({1, 0, 0});
    // The child starts at (6, 3, 3): the parent's (5, 0, 0) plus (1, 2, 3), plus the child's
    // offset (1, 0, 0), which the quarter turn about z makes (0, 1, 0).
    const Vector3 place = child.transform.position();
    moved.Add<ResetTransformButKeepChildrenInWorld>();
    application.RunFrame();
    EXPECT_EQ(moved.transform.localPosition(), Vector3(0));
    EXPECT_EQ(child.parent(), &moved);
    EXPECT_NEAR(glm::distance(child.transform.position(), place), 0, 1e-4f);
    // The component does its work once and then removes itself.
    EXPECT_TRUE(moved.components().empty());
}

TEST(Aids, PointsOfATrackThatShareAPlaceAreFound) {
    Application application;
    TrackData track;
    EXPECT_FALSE(DebugGraphicsUtils::RenderTrackPointDuplicateGraphics(track, 0));
    // The point itself is copied, not just the pointer; otherwise the shift on the next line would
    // move both points together.
    track.points.insert(track.points.begin() + 1, std::make_shared<TrackPoint>(*track.points[0]));
    track.points[1]->position.x += 0.05f;
    // Points 0.05 apart still count as sharing a place.
    EXPECT_TRUE(DebugGraphicsUtils::RenderTrackPointDuplicateGraphics(track, 0));
}
