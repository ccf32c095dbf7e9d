/*
 * Tries the board with fingers, wheel, keys and buttons, and reads the outcome from the editor,
 * its camera or the knobs on the screen. A touch that begins on the track selects, one beside it
 * moves the board, and one on a knob works the tool. Places are measured in board units, 36 to the
 * metre in the view the editor opens with, so a knob moved by 72 units goes 2 m. Tests that change
 * the view work out their places afterwards.
 */
#include "engine/ui/Control.h"
#include "game/menus/AlertPopup.h"
#include "tests/flows/Flaws.h"
#include "tests/game/editor/BoardTest.h"

using namespace Engine;

namespace {

// Two names for the same fixture, to group the tests of the board and those of the curve tool.
class HUDEditorTest : public BoardTest {};
class CurveToolTest : public BoardTest {};

}  // namespace

TEST_F(HUDEditorTest, AFingerSelectsOnTheTrackAndMovesTheBoardBesideIt) {
    Tap(OnBoard(9.97f));
    EXPECT_TRUE(editor.selection.isZeroWidth());
    EXPECT_NEAR(editor.selection.left(), 10, 0.01f);
    // A touch 10 cm above the track still counts as on it. Dragging to the left selects as well,
    // and the ends are put in order.
    Drag(OnBoard(13.4f, 0.1f), OnBoard(8));  // ends on the track, where a tap would select a single place
    EXPECT_NEAR(editor.selection.left(), 8, 0.01f);
    EXPECT_NEAR(editor.selection.right(), 13.4f, 0.01f);

    const Vector2 before = editor.camera.position;
    // Four metres up is beside the track. The board follows the finger 3 m left and 1 m down, so
    // the camera goes as far right and up.
    Hold(OnBoard(20, 4), OnBoard(17, 3));
    Run();  // it rests, so the board stays
    Touches::End();
    Run();
    EXPECT_NEAR(editor.camera.position.x, before.x + 3, 0.01f);
    EXPECT_NEAR(editor.camera.position.y, before.y + 1, 0.01f);
    EXPECT_TRUE(editor.selection.hasSelection());
    Tap(OnBoard(20, 4));
    EXPECT_FALSE(editor.selection.hasSelection());

    editor.levelData.trackData.laps = 2;
    // Brings the second lap into view. 105 m is then 5 m into the lap with index 1.
    editor.camera.position.x = 110;
    Drag(OnBoard(105), OnBoard(112));
    EXPECT_EQ(editor.selection.lap, 1);
    EXPECT_NEAR(editor.selection.left(), 5, 0.01f);
    // Far beyond the board: the edge stops at the start of the lap, and on the way back at the
    // other edge, which leaves a selection of no width.
    DragBy("Edges/Left", {-2000, 0});
    EXPECT_NEAR(editor.selection.left(), 0, 0.01f);
    DragBy("Edges/Left", {2000, 0});
    EXPECT_NEAR(editor.selection.left(), 12, 0.01f);
    EXPECT_TRUE(editor.selection.isZeroWidth());
}

TEST_F(HUDEditorTest, NothingOfADragIsLostInSlowFrames) {
    Touches::Begin(OnBoard(10));
    for (const float x : {11, 12, 13}) Touches::Move(OnBoard(x));
    Run(2);
    // These moves and the lifting fall into one frame, and the last place, 18, still has to count.
    for (const float x : {15, 17, 18}) Touches::Move(OnBoard(x));
    Touches::End();
    Run();
    EXPECT_NEAR(editor.selection.left(), 10, 0.01f);
    EXPECT_NEAR(editor.selection.right(), 18, 0.01f);
}

TEST_F(HUDEditorTest, TheBoardGlidesAsFarAtAnyFrameRate) {
    const auto glide = [&](int framesPerSecond) {
        const auto run = [&](int frames) {
            // Sets the length of a frame itself, since the helper of the fixture has a fixed one.
            for (int i = 0; i < frames; ++i) application.loop.RunFrame(1.0 / framesPerSecond);
        };
        constexpr float unitsPerSecond = 1200;
        Vector2 finger(900, 600);
        Touches::Begin(finger);
        run(1);
        // A fifth of a second at any rate: 4 frames of 60 units at 20 per second, 24 frames of 10
        // at 120. The finger goes 240 units each time.
        for (int i = 0; i < framesPerSecond / 5; ++i) {
            finger.x -= unitsPerSecond / static_cast<float>(framesPerSecond);
            Touches::Move(finger);
            run(1);
        }
        // Taken just before the finger lifts, so only the gliding is measured and not the drag.
        const float before = editor.camera.position.x;
        Touches::End();
        run(3 * framesPerSecond);
        return editor.camera.position.x - before;
    };
    const float usual = glide(60);
    EXPECT_GT(usual, 3);
    EXPECT_NEAR(glide(20), usual, 0.5f);
    EXPECT_NEAR(glide(120), usual, 0.5f);
}

TEST_F(HUDEditorTest, TwoFingersTheWheelAndKeysShowMoreOrLess) {
    auto& camera = editor.camera;
    const Vector2 left(400, 500), right(800, 500);
    const float before = camera.orthographicSize;
    const Vector2 middle = camera.TransformHUDPointToWorld((left + right) / 2.0f);
    Hold(left, left + Vector2(0, 20), 1);
    Hold(right, right + Vector2(0, 20), 2);
    // Worked out before the fingers spread, because the scale changes with the view. They go from
    // 400 to 500 units apart, and the view shrinks by what those 100 units measured before.
    const float metres = 100 / camera.unitsPerMetre();
    Touches::Move(right + Vector2(100, 20), 2);
    Run(1);
    EXPECT_NEAR(camera.orthographicSize, before - metres, 0.1f);
    EXPECT_NEAR(camera.TransformHUDPointToWorld((left + right) / 2.0f).x, middle.x, 2);
    Touches::End(1);
    Touches::End(2);
    Run();

    camera.orthographicSize = 2.5f;
    Touches::Move({900, 600});  // the mouse
    // A full turn would go below 2, where the view stops.
    Touches::TurnWheel(1);
    Run(1);
    EXPECT_EQ(camera.orthographicSize, 2);
    for (const Key key : {Key::Minus, Key::Plus}) {
        Keys::Press(key);
        // Held long enough to reach the limits, 100 and 2.
        Run(120);
        Keys::Release(key);
        Run();
        EXPECT_EQ(camera.orthographicSize, key == Key::Minus ? 100 : 2);
    }
}

TEST_F(HUDEditorTest, KeysAndButtonsDoTheSame) {
    const auto works = [](const char* button) { return Hand::Find<Control>(button).canUse(); };
    for (const char* button : {"Frame/Undo", "Frame/Redo", "Actions/Copy", "Actions/Paste", "Actions/Delete"})
        EXPECT_FALSE(works(button)) << button;
    Drag(OnBoard(10), OnBoard(14));
    EXPECT_TRUE(works("Actions/Copy"));
    EXPECT_FALSE(works("Actions/Paste"));
    Press(Key::C, Key::LeftControl);
    EXPECT_TRUE(works("Actions/Paste"));
    Press(Key::V, Key::RightControl);  // which is none of the keys for it
    EXPECT_EQ(track().lapLength(), 100);
    // A place without width, so the copied 4 m are inserted and nothing is replaced: 100 + 4 =
    // 104.
    Tap(OnBoard(25));
    Press(Key::V, Key::LeftControl);
    EXPECT_NEAR(track().lapLength(), 104, 0.01f);
    Hand::Click("Frame/Undo");
    EXPECT_EQ(track().lapLength(), 100);
    Hand::Click("Frame/Redo");
    Press(Key::Z, Key::LeftCommand);
    EXPECT_EQ(track().lapLength(), 100);
    EXPECT_TRUE(editor.selection.hasSelection());
    // Clears the selection first and must not ask about leaving at the same time.
    Press(Key::Escape);
    EXPECT_FALSE(editor.selection.hasSelection());
    EXPECT_FALSE(Popup<>::isShowingPopup());

    Press(Key::A);
    EXPECT_EQ(editor.selectedToolType(), SculptToolType::Scale);
    Hand::Click("Modes/Material");
    EXPECT_EQ(editor.selectedToolType(), SculptToolType::Material);
    // The key chooses among the sculpting tools and does nothing while painting. Coming back to
    // sculpting starts with the curve, not with the tool used last.
    Press(Key::A);
    EXPECT_EQ(editor.selectedToolType(), SculptToolType::Material);
    Hand::Click("Modes/Sculpt");
    EXPECT_EQ(editor.selectedToolType(), SculptToolType::Curve);
    Hand::Click("Modes/Props");
    EXPECT_TRUE(Popup<>::isShowingPopup());
    // The tab springs back to sculpting, as the popup is all that the press brings.
    EXPECT_EQ(overlay.modeTabs->chosen(), 0);
    Run(30);
    Press(Key::A);  // below a popup
    EXPECT_EQ(editor.selectedToolType(), SculptToolType::Curve);
}

TEST_F(HUDEditorTest, TheBareTrackHasNothingButTheWayBack) {
    Press(Key::Space);
    EXPECT_EQ(overlay.viewMode(), HUDEditor::EditorViewMode::ToolsAndTooltips);
    EXPECT_TRUE(Hand::Find("Undo/Tip").isActive());
    Hand::Click("View");
    // Hand::Click throws when it cannot get at a button, which here shows that the button is gone.
    EXPECT_THROW(Hand::Click("Frame/Undo"), std::runtime_error);
    Hand::Click("View");
    EXPECT_EQ(overlay.viewMode(), HUDEditor::EditorViewMode::Tools);
    EXPECT_FALSE(Hand::Find("Frame/Undo").FindDescendant("Tip")->isActive());
}

TEST_F(HUDEditorTest, TipsAreReadableHoweverNearTheyComeToEachOther) {
    overlay.SetViewMode(HUDEditor::EditorViewMode::ToolsAndTooltips);
    editor.camera.orthographicSize = LevelEditor::EditorCamera::maxSize;  // the finish is beside the start
    Run(3);
    for (const std::string& flaw : FindFlaws()) EXPECT_EQ(flaw.find("Tip/Words"), flaw.npos) << flaw;
}

TEST(EditorCamera, BeginsWithTheStartBesideTheToolsInWindowsOfAllShapes) {
    LevelEditor::EditorCamera camera;
    // One camera for all sizes, so fitting must not depend on the window before.
    for (const Vector2& size : {Vector2(1280, 1280), Vector2(2000, 720), Vector2(1280, 720)}) {
        camera.Fit(size);
        EXPECT_NEAR(camera.TransformWorldPointToHUD({0, 0}).x, 359, 1);
    }
}

TEST_F(HUDEditorTest, PaintsTheSelectionAndNothingBehindIt) {
    const auto surfaces = [&] {
        std::string letters;
        // Samples the middle of each metre from 9 to 24, clear of the borders between surfaces.
        // The material's number picks its letter, so painting 12 to 20 gives eight M after three
        // D.
        for (float x = 9.5f; x < 24; x += 1) letters += "DSMV"[static_cast<int>(track().GetMaterial(x))];
        return letters;
    };
    Hand::Click("Modes/Material");
    Hand::Click("Painting/Material/Sand");  // nothing is selected
    Drag(OnBoard(12), OnBoard(20));
    Hand::Click("Painting/Material/Mud");
    EXPECT_EQ(surfaces(), "DDDMMMMMMMMDDDD");
    Drag(OnBoard(10), OnBoard(15));
    Hand::Click("Painting/Material/Sand");
    EXPECT_EQ(surfaces(), "DSSSSSMMMMMDDDD");
    Press(Key::Z, Key::LeftControl);
    EXPECT_EQ(surfaces(), "DDDMMMMMMMMDDDD");
    EXPECT_EQ(track().GetElevation(15), 0);
}

TEST_F(CurveToolTest, BendsAndGoesOnFromThere) {
    Drag(OnBoard(12), OnBoard(24));
    const TrackData flat = track();
    DragBy("Curve/LeftControl", {40, 160});
    // The handle stops above the left end, so its x is that of the left root.
    DragBy("Curve/RightControl", {-3000, 160});  // no farther than the other end
    EXPECT_GT(track().GetElevation(18), 2);
    EXPECT_NEAR(track().GetElevation(11.5f), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(24.5f), 0, 0.01f);
    EXPECT_NEAR(PlaceOf("Curve/RightControl").x, PlaceOf("Curve/LeftRoot").x, 0.5f);
    const float bent = track().GetElevation(18);
    const Vector2 knob = PlaceOf("Curve/RightControl");

    // The 500 units sideways are ignored, and 72 upwards make 2 m.
    DragBy("Curve/RightRoot", {500, 72});  // only up and down
    EXPECT_NEAR(editor.selection.right(), 24, 0.01f);
    EXPECT_NEAR(track().GetElevation(24), 2, 0.05f);
    Press(Key::Z, Key::LeftControl);
    EXPECT_NEAR(track().GetElevation(18), bent, 0.001f);
    EXPECT_NEAR(PlaceOf("Curve/RightControl").x, knob.x, 1);
    EXPECT_NEAR(PlaceOf("Curve/RightControl").y, knob.y, 1);
    // One for each of the two handles. The points that the tool added have to go as well, not just
    // the heights.
    Press(Key::Z, Key::LeftControl);
    Press(Key::Z, Key::LeftControl);
    EXPECT_EQ(track().points.size(), flat.points.size());
}

TEST_F(CurveToolTest, EachOfSeveralCloseKnobsCanBeTaken) {
    Drag(OnBoard(12), OnBoard(14));  // 72 units: every knob's area reaches over its neighbours
    for (const char* knob :
         {"Curve/LeftRoot", "Curve/LeftControl", "Curve/RightControl", "Curve/RightRoot"}) {
        const Vector2 before = PlaceOf(knob);
        DragBy(knob, {0, 30});
        EXPECT_NEAR(PlaceOf(knob).y, before.y + 30, 0.5f) << knob;
        // Each knob starts from the same flat curve, or the next ones would be measured from a
        // moved place.
        Press(Key::Z, Key::LeftControl);
    }
}

TEST_F(CurveToolTest, ItsButtonIsFreeHoweverNarrowTheStretchIs) {
    for (const float width : {0.4f, 2.f, 4.f, 8.f})
        for (const float left : {0.f, 12.f, 28.f}) {
            // Stretches from 40 cm to 8 m, also at the very start, where the knobs crowd around
            // the button.
            editor.Select(left, left + width);
            Run();
            EXPECT_NO_THROW(Hand::Click("Curve/Apply")) << left << " " << width;
        }
}

TEST_F(CurveToolTest, KeepsBumpsUntilOnlyTheCurveIsWanted) {
    Drag(OnBoard(14), OnBoard(16));
    DragBy("Curve/LeftControl", {0, 120});
    const float bump = track().GetElevation(15);
    ASSERT_GT(bump, 0.5f);
    LevelEditor::Change sand;
    sand.clipAfter = LevelEditor::TrackClip::CreateFromTrack(track(), {18, 0, 2, 0});
    sand.areaBefore = sand.clipAfter.selectedArea;
    // A point's material reaches to the next point, so the first one colours 18 to 20.
    sand.clipAfter.trackPoints.front()->material = TrackMaterial::Sand;
    editor.Do(std::move(sand));
    Drag(OnBoard(8), OnBoard(22));
    // Lifts the left end by 1 m. The bump rides on the changed stretch and keeps its height over
    // its surroundings.
    DragBy("Curve/LeftRoot", {0, 36});
    EXPECT_NEAR(track().GetElevation(15) - track().GetElevation(13), bump, 0.2f);
    // Leaves the bare curve and drops the bump, but the borders of the sand stay at 18 and 20.
    Hand::Click("Curve/Apply");
    EXPECT_LT(track().GetElevation(15) - track().GetElevation(13), 0.1f);
    EXPECT_EQ(track().GetMaterial(17.8f), TrackMaterial::Dirt);
    EXPECT_EQ(track().GetMaterial(18.2f), TrackMaterial::Sand);
    EXPECT_EQ(track().GetMaterial(20.2f), TrackMaterial::Dirt);
}

TEST_F(CurveToolTest, SeveralFingersShareAToolButNothingElse) {
    Drag(OnBoard(12), OnBoard(24));
    const Vector2 left = PlaceOf("Curve/LeftControl"), right = PlaceOf("Curve/RightControl");
    const Vector2 board = editor.camera.position;
    Hold(left, left + Vector2(0, 100), 1);
    Hold(right, right + Vector2(0, 100), 2);
    Hold({900, 600}, {700, 600}, 3);  // would move the board
    EXPECT_EQ(editor.camera.position, board);
    // Deleting and cutting are ignored while a tool is held, so the lap keeps its length.
    Press(Key::Delete);
    Press(Key::X, Key::LeftControl);
    EXPECT_EQ(track().lapLength(), 100);
    EXPECT_EQ(track().GetElevation(18), 0);  // only shown so far
    // The unfinished edit shows in the intermediate track, and reaches the real one when the
    // fingers are lifted.
    EXPECT_GT(editor.intermediateTrackData().GetElevation(18), 1.5f);
    for (const int finger : {1, 2, 3}) Touches::End(finger);
    Run();
    EXPECT_GT(track().GetElevation(18), 1.5f);
    EXPECT_TRUE(overlay.inputEnabled());

    // A knob that vanishes lets go, and the track stays as it was.
    const float height = track().GetElevation(18);
    Hold(PlaceOf("Curve/LeftRoot"), {0, 0});
    // Takes the knob away while the finger is still down. Input must be free before the finger
    // lifts, and the lifting must not carry out the edit.
    editor.Deselect();
    Run();
    EXPECT_TRUE(overlay.inputEnabled());
    Touches::End();
    Run();
    EXPECT_EQ(track().GetElevation(18), height);
}
