/*
 * Builds a track in the editor with a single pointer, checks after each change that the ground is
 * another one, and then that undo, redo and reopening bring the expected ground back. Places on
 * the track go through the editor's camera to the board and from there to the touches, after which
 * the application runs for a moment. The ground is compared as a whole list of samples from
 * Shape().
 */
#include "engine/data/Service.h"
#include "engine/input/Touches.h"
#include "engine/ui/Rectangle.h"
#include "game/editor/Editor.h"
#include "game/menus/TopBar.h"
#include "game/tracks/MyTracksMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/game/levels/OnlineTest.h"

#include <tuple>
#include <vector>

using namespace Engine;
using LevelEditor::Editor;

namespace {

/// Somebody builds a track with nothing but the mouse, or one finger.
class EditorFlow : public OnlineTest, public testing::WithParamInterface<int> {
protected:
    void Click(const char* path, double seconds = 0.1) {
        Hand::Click(path, GetParam());
        application->RunFor(seconds);
    }
    /// Along places of the board, which has 1280 x 720 units.
    void Drag(std::initializer_list<Vector2> places) {
        // The first place is touched for one frame and then named again by the loop, so the
        // pointer is down before it moves. The list must not be empty.
        Touches::Begin(*places.begin(), GetParam());
        application->RunFrame();
        for (const Vector2& place : places) {
            Touches::Move(place, GetParam());
            application->RunFrame();
        }
        Touches::End(GetParam());
        application->RunFor(0.1);
    }
    void DragBy(const char* knob, const Vector2& way) {
        const Vector2 place = Hand::Find<Rectangle>(knob).position();
        Drag({place, place + way});
    }
    static const TrackData& track() { return Service<Editor>().trackData(); }
    static Vector2 OnBoard(float x, float above = 0) {
        return Service<Editor>().camera.TransformWorldPointToHUD({x, track().GetElevation(x) + above});
    }
    /// Heights and surfaces.
    static auto Shape() {
        // One sample for each half unit; a change that lies between two samples goes unnoticed.
        std::vector<std::tuple<float, TrackMaterial>> shape;
        for (float x = 0; x < track().lapLength(); x += 0.5f)
            shape.emplace_back(track().GetElevation(x), track().GetMaterial(x));
        return shape;
    }
};

}  // namespace

TEST_P(EditorFlow, ATrackIsBuiltLeftAndOpenedAgain) {
    Start(phone, TestClient(*server));
    TopBar::SetActive(true);
    MyTracksMenu::Open();
    application->RunFor(1);
    Click("Ways/All");  // he comes back to his own ones
    Click("New", 3);

    std::vector<decltype(Shape())> shapes{Shape()};
    // Each step makes another track of it.
    const auto expectChange = [&](const char* what) {
        EXPECT_NE(Shape(), shapes.back()) << what;
        shapes.push_back(Shape());
    };
    Drag({OnBoard(5), OnBoard(14)});
    DragBy("Curve/LeftControl", {20, 120});
    expectChange("bend");
    Click("Modes/Material");
    Click("Painting/Material/Sand");
    expectChange("paint");
    Click("Modes/Sculpt");
    Click("Tools/Whoops");
    Click("Whoops/Apply");
    expectChange("whoops");
    Drag({OnBoard(5), OnBoard(14)});
    Click("Tools/Draw");
    Drag({OnBoard(7), OnBoard(9, 1), OnBoard(11)});
    expectChange("draw");
    Click("Actions/Copy");
    Drag({OnBoard(20), OnBoard(22)});
    Click("Actions/Paste");
    expectChange("paste");
    Click("Actions/Mirror");
    expectChange("mirror");
    Click("Frame/Undo");
    // Seven shapes are kept by now, the untouched one and six changes, so undoing the mirror must
    // give shapes[5], the one after the paste.
    EXPECT_EQ(Shape(), shapes[shapes.size() - 2]);
    Click("Frame/Redo");
    EXPECT_EQ(Shape(), shapes.back());

    Click("Frame/Home", 1);
    Click("Panel/No", 3);  // it needs no name
    // The editor must be gone, or the last comparison would see the ground still in memory and not
    // the track opened again.
    ASSERT_FALSE(FindInScenes<Editor>());
    Click("Track/Edit", 3);
    ASSERT_TRUE(FindInScenes<Editor>());
    EXPECT_EQ(Shape(), shapes.back());
}

INSTANTIATE_TEST_SUITE_P(MouseAndFinger, EditorFlow, testing::Values(0, 1));
