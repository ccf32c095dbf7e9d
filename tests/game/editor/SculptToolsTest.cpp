/*
 * Checks the sculpting tools by dragging knobs and fingers over the board and then reading heights
 * and lengths off the track. The fixtures for the scale, whoops and freehand tools pick their tool
 * by key and drag out a stretch in the constructor, while the one for the end markers only moves
 * the camera. Distances on the board are metres times the camera's unitsPerMetre. While a finger
 * is down, the change shows in intermediateTrackData alone; lifting it writes the change to
 * track(), and each such gesture is one step for undo.
 */
#include "engine/ui/Text.h"
#include "game/foundation/CameraUtil.h"
#include "tests/game/editor/BoardTest.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

using namespace Engine;

namespace {

// The selection from 14 to 22 leaves a metre of level ground on either side of the hill, whose top
// is at 18.
class ScaleToolTest : public BoardTest {
protected:
    // A hill of 3 m between 15 and 21.
    ScaleToolTest() {
        LevelEditor::Change hill;
        hill.clipAfter = LevelEditor::TrackClip::CreateFromTrack(track(), {15, 0, 6, 0});
        // Only a height changes, so the area before is the area after and the lap keeps its
        // length.
        hill.areaBefore = hill.clipAfter.selectedArea;
        hill.clipAfter.EnsureTrackPointAt(18)->position.y = 3;
        editor.Do(std::move(hill));
        Press(Key::A);
        Drag(OnBoard(14), OnBoard(22));
    }
};

// Begins with 14 m selected, from 10 to 24, on a level track.
class WhoopsToolTest : public BoardTest {
protected:
    WhoopsToolTest() {
        Press(Key::S);
        Drag(OnBoard(10), OnBoard(24));
    }
    // Samples every 5 cm, starting from the height at `left`, so a stretch that is level or below
    // zero gives its true height and not 0. The right end itself is left out.
    float Highest(float left, float right) const {
        float highest = track().GetElevation(left);
        for (float x = left; x < right; x += 0.05f) highest = std::max(highest, track().GetElevation(x));
        return highest;
    }
};

// Begins with the stretch from 10 to 24 selected, as for the bumps, but with the tool for drawing.
class FreehandToolTest : public BoardTest {
protected:
    FreehandToolTest() {
        Press(Key::W);
        Drag(OnBoard(10), OnBoard(24));
    }
    // The finger passes these places of the board, and is lifted at the last one.
    void Draw(std::initializer_list<Vector2> places) {
        Move(places);
        Touches::End();
        Run();
    }
    // Leaves the finger on the board, so that a test can look at the unfinished stroke; Draw lifts
    // it. The list must not be empty, as its first place is where the finger goes down.
    void Move(std::initializer_list<Vector2> places) {
        constexpr int frames = 15;
        Vector2 from = *places.begin();
        Touches::Begin(from);
        Run(1);
        // The first round goes from the first place to itself, so the finger rests there for 15
        // frames. After that each leg is cut into 15 even steps: 3 m become 0.2 m a frame.
        for (const Vector2& to : places) {
            for (int i = 1; i <= frames; ++i) {
                Touches::Move(from + (to - from) * (static_cast<float>(i) / frames));
                Run(1);
            }
            from = to;
        }
    }
};

class EndMarkersTest : public BoardTest {
protected:
    EndMarkersTest() {
        // Brings the end of the 100 m lap into view.
        editor.camera.position.x = 90;
        Run();
    }
};

}  // namespace

TEST_F(ScaleToolTest, StretchesFlattensAndRaises) {
    const float metre = editor.camera.unitsPerMetre();
    // Pulling the right edge out by 8 m doubles the stretch from 8 to 16 m. The top, 4 m from the
    // left edge, moves to 14 + 2 * 4 = 22, and the lap grows to 108 m. The 50 units upwards must
    // not matter.
    Hold(PlaceOf("Scale/Right"), PlaceOf("Scale/Right") + Vector2(8 * metre, 50));
    EXPECT_EQ(track().lapLength(), 100);
    const float shown = editor.intermediateTrackData().GetElevation(22);
    Touches::End();
    Run();
    EXPECT_NEAR(track().lapLength(), 108, 0.05f);
    EXPECT_NEAR(track().GetElevation(22), 3, 0.05f);
    EXPECT_NEAR(track().GetElevation(22), shown, 0.01f);
    EXPECT_NEAR(editor.selection.right(), 30, 0.1f);

    // Raises the top from 3 to 6 m; the pull to the side has no effect.
    DragBy("Scale/Up", {300, 3 * metre});
    EXPECT_NEAR(track().GetElevation(22), 6, 0.05f);
    DragBy("Scale/Move", {0, metre});
    EXPECT_NEAR(track().GetElevation(22), 7, 0.05f);
    // Moving lifts the selected stretch by a metre but not the ground beside it.
    EXPECT_NEAR(track().GetElevation(13.5f), 0, 0.05f);
    DragBy("Scale/Down", {0, 1000});  // no higher than the top
    for (const float x : {15, 22, 29}) EXPECT_NEAR(track().GetElevation(x), 7, 0.05f) << x;
    EXPECT_THROW(Hand::Find("Scale/Up"), std::runtime_error);  // there is nothing left to scale
    // One step for each of the four drags, which leaves the hill that the fixture made.
    for (int i = 0; i < 4; ++i) Press(Key::Z, Key::LeftControl);
    EXPECT_NEAR(track().GetElevation(18), 3, 0.001f);
    EXPECT_EQ(track().lapLength(), 100);
}

TEST_F(ScaleToolTest, DeletesWhatIsSqueezedToNothing) {
    const Vector2 right = PlaceOf("Scale/Right"), edge = PlaceOf("Scale/Move");
    // Beyond the other edge, so nothing would be left of the stretch. The bin announces that it
    // will be deleted.
    Hold(right, edge - Vector2(300, 0));
    EXPECT_TRUE(Hand::Find("Scale/Trash").isActive());
    Touches::Move(right);  // he thinks better of it
    Run(1);
    EXPECT_THROW(Hand::Find("Scale/Trash"), std::runtime_error);
    // Exactly on the edge is enough; the finger need not go past it.
    Touches::Move(edge);
    Run(1);
    Touches::End();
    Run();
    // The 8 m that were selected are gone.
    EXPECT_NEAR(track().lapLength(), 92, 0.05f);
    EXPECT_THROW(Hand::Find("Scale/Trash"), std::runtime_error);
    EXPECT_TRUE(overlay.inputEnabled());
    Press(Key::Z, Key::LeftControl);
    EXPECT_EQ(track().lapLength(), 100);

    editor.Select(0, 100);
    Run();
    // Even with the whole lap selected, a track of the shortest length allowed remains.
    DragBy("Scale/Right", {-4000, 0});
    EXPECT_EQ(track().lapLength(), TrackData::minTrackLength);
}

TEST_F(ScaleToolTest, ShowsAndDeletesNothingWhenThePlayerHasAnotherTool) {
    Press(Key::D);
    Tap(OnBoard(30, 5));  // nothing is selected now
    Hand::Click("Modes/Material");
    EXPECT_THROW(Hand::Find("Scale/Trash"), std::runtime_error);
    // Goes leftwards across the former selection, as a squeeze would, and must not shorten the
    // lap.
    Drag(OnBoard(22), OnBoard(12));
    EXPECT_EQ(track().lapLength(), 100);
}

TEST_F(WhoopsToolTest, LaysBumpsOverTheShapeOfTheTrack) {
    const float metre = editor.camera.unitsPerMetre();
    DragBy("Whoops/Period", {0.5f * metre, 0});  // 4 m
    DragBy("Whoops/Amplitude", {0, 500});        // as high as they get: 0.85 m
    EXPECT_EQ(Highest(9, 25), 0);                // only a line so far
    Hand::Click("Whoops/Apply");
    Run();
    // The phase of the bumps is not known, so the test looks for it.
    float offset = 0, best = 10;  // where a wave fits
    const auto difference = [&](float start) {
        float most = 0;
        // Stays half a metre inside the selection, because the bumps have to meet level ground at
        // its ends.
        for (float x = 10.5f; x < 23.5f; x += 0.1f) {
            // A factor of pi / 2 per metre makes one full wave every 4 m, the period set above.
            const float wave = 0.85f * std::sin((x - start) * std::numbers::pi_v<float> / 2);
            most = std::max(most, std::abs(track().GetElevation(x) - wave));
        }
        return most;
    };
    // Tries starts 2 cm apart over one period and keeps the one whose largest error is smallest.
    for (float start = 0; start < 4; start += 0.02f)
        if (difference(start) < best) best = difference(offset = start);
    EXPECT_LT(best, 0.06f);
    EXPECT_NEAR(track().GetElevation(9.5f), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(24.5f), 0, 0.01f);

    // Moved along by half a wave they make the track level again.
    EXPECT_FALSE(editor.selection.hasSelection());
    // Applying the bumps has cleared the selection, so the same stretch is chosen again.
    editor.Select(10, 24);
    Run();
    // Half of the 4 m period turns each crest into a trough, so the second layer cancels the
    // first. This relies on period and amplitude being kept from the first time.
    DragBy("Whoops/Offset", {2 * metre, 0});
    // Although it was pulled 2 m, the knob ends up at the middle of the selection.
    EXPECT_NEAR(PlaceOf("Whoops/Offset").x, editor.selectionOnHUD().centre().x, 0.5f);
    Hand::Click("Whoops/Apply");
    Run();
    EXPECT_LT(Highest(10.5f, 23.5f), 0.1f);

    editor.Select(10, 24);
    Run();
    DragBy("Whoops/Period", {-1000, 0});
    const Vector2 knob = PlaceOf("Whoops/Period");
    // The distance between the two knobs shows the period, which stops at half a metre however far
    // the knob is pulled.
    EXPECT_NEAR(knob.x - PlaceOf("Whoops/Offset").x, 0.5f * metre, 0.5f);
    Press(Key::Z, Key::LeftControl);  // brings back what the bumps were made with
    EXPECT_NEAR(PlaceOf("Whoops/Period").x - PlaceOf("Whoops/Offset").x, 4 * metre, 0.5f);
}

TEST_F(WhoopsToolTest, BumpsFadeAtTheEnds) {
    const float metre = editor.camera.unitsPerMetre();
    DragBy("Whoops/Amplitude", {0, 500});
    DragBy("Whoops/LeftSmooth", {10 * metre, 0});
    // The two pulls add up to 16 m on a stretch of 14 m, so the knobs have to meet.
    DragBy("Whoops/RightSmooth", {-6 * metre, 0});  // pushes the other one back
    EXPECT_NEAR(PlaceOf("Whoops/LeftSmooth").x, PlaceOf("Whoops/RightSmooth").x, 0.5f);
    Hand::Click("Whoops/Apply");
    Run();
    EXPECT_NEAR(track().GetElevation(10), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(24), 0, 0.01f);
    // Below half of the 0.85 m near either end and close to full height in the middle: the bumps
    // swell and fade gradually.
    EXPECT_LT(Highest(10, 13), 0.35f);
    EXPECT_GT(Highest(16, 20), 0.6f);
    EXPECT_LT(Highest(21.5f, 24), 0.35f);
}

TEST_F(FreehandToolTest, DrawsWhatTheFingerDoes) {
    // How near to the track a stroke has to begin or end to be joined to it.
    const float snap = overlay.fingerWidth() / 2;
    // Begins and ends on the track, although the finger is not quite there.
    const float above = 0.8f * snap;
    // The finger stays 0.8 of that distance above the line it means, yet the track should come out
    // at 1 and 2 m without the surplus. At 13.5 the stroke is halfway up its climb from 0 to 2.
    Move({OnBoard(12, above), OnBoard(15, 2 + above), OnBoard(18, 2 + above), OnBoard(21)});
    // The finger is still down, so the track itself is untouched.
    EXPECT_EQ(track().GetElevation(13.5f), 0);
    EXPECT_NEAR(editor.intermediateTrackData().GetElevation(13.5f), 1, 0.1f);
    Touches::End();
    Run();
    EXPECT_NEAR(track().GetElevation(12), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(21), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(13.5f), 1, 0.05f);
    EXPECT_NEAR(track().GetElevation(16.5f), 2, 0.05f);
    EXPECT_EQ(track().lapLength(), 100);
    Press(Key::Z, Key::LeftControl);
    EXPECT_EQ(track().GetElevation(16.5f), 0);
}

// The knob that levels the step behind the first stroke lies where the second one begins.
TEST_F(FreehandToolTest, AHillCanBeDrawnInTwoStrokes) {
    for (const float height : {1.f, 2.f, 4.f}) {
        SCOPED_TRACE(height);
        const Vector2 top = OnBoard(16, height), foot = OnBoard(21);
        Draw({OnBoard(12), top});
        // Begins exactly where the first stroke ended. The slope from 16 to 21 should be at half
        // its height in the middle, at 18.5.
        Draw({top, foot});
        EXPECT_NEAR(track().GetElevation(16), height, 0.3f);
        EXPECT_NEAR(track().GetElevation(18.5f), height / 2, 0.3f);
        while (editor.canUndo()) Press(Key::Z, Key::LeftControl);
        // Chooses the stretch afresh for the next height, after every stroke has been undone.
        editor.Select(10, 24);
        Run();
    }
}

TEST_F(FreehandToolTest, GoingBackDrawsAnewAndLeavesTheRest) {
    // Goes right to 20 at a height of 2, then back to 14 at a height of 4. What is passed twice
    // takes the later height; on the way from (20, 2) to (16, 4) that makes 3 at 18. What was
    // passed once, near 12, stays at 2.
    Draw({OnBoard(12, 2), OnBoard(20, 2), OnBoard(16, 4), OnBoard(14, 4)});
    EXPECT_NEAR(track().GetElevation(12.4f), 2, 0.2f);
    EXPECT_NEAR(track().GetElevation(15), 4, 0.3f);
    EXPECT_NEAR(track().GetElevation(18), 3, 0.3f);
    EXPECT_NEAR(track().GetElevation(20), 2, 0.1f);
}

// The finger is so quick that the screen sees it only here and there.
TEST_F(FreehandToolTest, AWallRaisesNoHillBesideIt) {
    Touches::Begin(OnBoard(12));
    Run(1);
    // One frame for each place, without the steps in between that Move would make. The wall drops
    // from -0.8 to -5 within 0.3 m, and the curve must not swing upwards before it.
    for (const Vector2 place : {Vector2(13, 0), {14.5f, 0}, {16.1f, -0.8f}, {16.4f, -5}, {18, -5}, {22, 0}}) {
        Touches::Move(OnBoard(place.x, place.y));
        Run(1);
    }
    Touches::End();
    Run();
    EXPECT_NEAR(track().GetElevation(17.2f), -5, 0.3f);
    for (float x = 12; x < 16.4f; x += 0.1f) EXPECT_LT(track().GetElevation(x), 0.3f) << x;
}

TEST_F(FreehandToolTest, TheStretchGrowsUpToTheEndOfTheLap) {
    editor.camera.position.x = 95;
    editor.Select(90, 94);
    Run();
    // The last place is given in units of the board and lies near its right edge, beyond the end
    // of the lap. The selection grows to 100 and the lap gets no longer.
    Draw({OnBoard(92, 1), OnBoard(99.9f, 1), {1270, 700}});
    EXPECT_NEAR(track().lapLength(), 100, 0.1f);
    EXPECT_NEAR(track().GetElevation(98), 1, 0.05f);
    EXPECT_NEAR(editor.selection.right(), 100, 0.1f);
}

TEST_F(FreehandToolTest, OnlyOneFingerDrawsAndAPressSelectsNothing) {
    Hold(OnBoard(12, 2), OnBoard(16, 2), 1);
    // The first finger is still down, so the second one must leave no trace at 19.
    Hold(OnBoard(18, 5), OnBoard(20, 5), 2);
    Touches::End(1);
    Run();
    Touches::End(2);
    Run();
    EXPECT_NEAR(track().GetElevation(14), 2, 0.1f);
    EXPECT_NEAR(track().GetElevation(19), 0, 0.01f);
    EXPECT_TRUE(editor.selection.hasSelection());
    Tap(OnBoard(20));
    EXPECT_FALSE(editor.selection.hasSelection());
}

TEST_F(EndMarkersTest, TheLapEndsWhereItsKnobIs) {
    const float metre = editor.camera.unitsPerMetre();
    editor.Select(80, 90);
    Hold(PlaceOf("LapEnd/Knob"), PlaceOf("LapEnd/Knob") - Vector2(10 * metre, 0));
    EXPECT_NEAR(editor.intermediateTrackData().lapLength(), 90, 0.1f);
    EXPECT_EQ(track().lapLength(), 100);
    // Taking hold of the end clears the selection.
    EXPECT_FALSE(editor.selection.hasSelection());
    Touches::End();
    Run();
    EXPECT_NEAR(track().lapLength(), 90, 0.1f);
    DragBy("LapEnd/Knob", {5 * metre, 100});
    EXPECT_NEAR(track().lapLength(), 95, 0.1f);
    EXPECT_NEAR(track().GetElevation(93), 0, 0.01f);
    // A wider view, so that one drag can cover the whole lap.
    editor.camera.orthographicSize = 60;
    Run();
    DragBy("LapEnd/Knob", {-4000, 0});
    EXPECT_EQ(track().lapLength(), TrackData::minTrackLength);
    // One for each of the three drags.
    for (int i = 0; i < 3; ++i) Press(Key::Z, Key::LeftControl);
    EXPECT_EQ(track().lapLength(), 100);
    EXPECT_FALSE(editor.selection.hasSelection());
}

TEST_F(EndMarkersTest, TheEndIsInReachFromTheStartAndGoesAsFarAsThePlayerLikes) {
    const auto length = [] { return Hand::Find<Text>("Knob/Length").text; };
    editor.camera = {};
    Run();
    // The finish lies 5 m before the end of the 100 m lap. The label adds lapOffset, which is -5
    // here, to the length.
    EXPECT_EQ(length(), "95 m");  // to the finish
    const Vector2 knob = PlaceOf("LapEnd/Knob");
    // Held at the right edge of the board, the knob keeps lengthening the lap frame after frame,
    // without the finger moving.
    Hold(knob, {1279, knob.y});
    while (editor.intermediateTrackData().lapLength() < 200) Run(1);
    // Away from the edge the growth stops, and the 60 frames below check that it stays so.
    Touches::Move(knob);
    Run();
    const float shown = editor.intermediateTrackData().lapLength();
    EXPECT_NEAR(shown, 200, 3);
    EXPECT_EQ(length(), std::to_string(std::lround(shown + track().lapOffset)) + " m");
    Run(60);  // the board stands still
    Touches::End();
    Run();
    EXPECT_NEAR(track().lapLength(), shown, 0.1f);

    editor.camera = {};
    Run();
    // The lap now ends far outside this view, so the knob waits at its old place on the board. A
    // mere tap brings the end into view and changes no length.
    Tap(knob);
    EXPECT_EQ(track().lapLength(), editor.intermediateTrackData().lapLength());
    EXPECT_LT(OnBoard(track().lapLength()).x, 1280);
}

TEST_F(EndMarkersTest, TheFinishGoesWhereItsBannerIs) {
    const float metre = editor.camera.unitsPerMetre();
    int changes = 0;
    // Counts the notices: a whole drag must give one, not one for each frame.
    editor.onTrackChanged.Add(editor, [&] { ++changes; });
    DragBy("EndMarkers/Finish", {-5 * metre, 0});
    EXPECT_NEAR(track().lapOffset, -10, 0.1f);
    EXPECT_EQ(changes, 1);
    // From -10 this leads to -0.5, close enough to the end to settle on exactly 0.
    DragBy("EndMarkers/Finish", {9.5f * metre, 0});
    EXPECT_EQ(track().lapOffset, 0);
    // The finish cannot come nearer to the start than 10 m.
    DragBy("EndMarkers/Finish", {-9000, 0});
    EXPECT_NEAR(track().lapOffset, -90, 0.1f);
}
