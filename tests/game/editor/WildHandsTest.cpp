/*
 * Plays random touches, keys and buttons on the track editor and checks the track after every act.
 * Act picks one deed by chance and reports whether it had to keep to the selected stretch; the
 * test then compares the track beside the selection with a copy from before. At the end of a run,
 * undoing must bring back the first track. The random numbers start from the seed, so a failing
 * run can be repeated with the seed and act that SCOPED_TRACE prints.
 */
#include "engine/core/Random.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "game/editor/EditorHandle.h"
#include "game/menus/Popup.h"
#include "tests/game/editor/BoardTest.h"
#include "tests/game/editor/TrackChecks.h"

#include <stdexcept>

using namespace Engine;

namespace {

/// Somebody tries everything that there is on the board, in any order.
class WildHandsTest : public BoardTest {
protected:
    float Number(float from, float to) { return random.Float(from, to); }
    template <class T>
    const T& OneOf(const std::vector<T>& all) {
        // The upper bound of Int has to be exclusive, for an index equal to the size makes at()
        // throw. An empty list has nothing to pick, so callers check first.
        return all.at(static_cast<size_t>(random.Int(0, static_cast<int>(all.size()))));
    }

    void LookAround() {
        const float x = Number(0, track().right());
        editor.camera.position = {x, track().GetElevation(x) + Number(-2, 4)};
        editor.camera.orthographicSize = Number(4, 30);
        Run();
    }
    /// A way of nothing is a tap. False when it may change the track beside the selected stretch.
    bool DragFrom(const Vector2& place, const Vector2& way) {
        // What lies on top at the place decides what a drag would do. The names of its parents
        // tell which part of the board it belongs to; where nothing is met, no part matches and
        // nothing is dragged.
        const Graphic* met = EventSystem::Find(place);
        const auto isPartOf = [&](std::string_view name) {
            const SceneObject* object = met ? &met->object() : nullptr;
            while (object && object->name != name) object = object->parent();
            return object != nullptr;
        };
        // The finish stays where the player puts it, whatever he takes back.
        if (!isPartOf("Board") || isPartOf("Finish")) return true;
        // Moving the end of the lap changes the track wherever the selection is.
        const bool keepsToSelection = !isPartOf("LapEnd");
        Drag(place, place + way);
        return keepsToSelection;
    }
    bool PullKnob() {
        std::vector<EditorHandle*> knobs;
        overlay.board->object().ForEach<EditorHandle>([&](EditorHandle& knob) { knobs.push_back(&knob); });
        if (knobs.empty()) return true;
        // One pull in four is a tap without any way.
        const bool isPressed = random.Int(0, 4) == 0;
        return DragFrom(OneOf(knobs)->object().Find<Rectangle>()->position(),
                        isPressed ? Vector2(0) : Vector2(Number(-300, 300), Number(-200, 200)));
    }
    void Click(const char* button) {
        try {
            Hand::Click(button);
        } catch (const std::runtime_error&) {
            // It is not there now.
        }
    }

    /// False when it may change the track beside the selected stretch.
    bool Act() {
        switch (random.Int(0, 14)) {
            case 0:
                LookAround();
                break;
            case 1:
            case 2: {
                const float x = editor.camera.position.x + Number(-5, 5);
                // The way is measured on the screen, as the difference of two places on the track
                // up to 15 m apart.
                return DragFrom(OnBoard(x), OnBoard(x + Number(-15, 15)) - OnBoard(x));
            }
            case 3:
                return DragFrom({Number(200, 1200), Number(130, 590)},
                                {Number(-200, 200), Number(-100, 100)});
            case 4:
                Press(OneOf<Key>({Key::D, Key::S, Key::A, Key::W, Key::M}));
                break;
            case 5:
                Click(OneOf<const char*>({"Modes/Sculpt", "Modes/Material", "Tools/Curve", "Tools/Scale",
                                          "Tools/Whoops", "Tools/Draw"}));
                break;
            case 6:
                // Pasting makes the lap longer, so past 300 m these keys rest and the track cannot
                // grow without end.
                if (track().lapLength() < 300) Press(OneOf<Key>({Key::C, Key::X, Key::V}), Key::LeftControl);
                break;
            case 7:
                Click(OneOf<const char*>({"Curve/Apply", "Whoops/Apply", "Material/Sand", "Material/Mud",
                                          "Actions/Delete", "Actions/Mirror"}));
                break;
            case 8:
                Click(OneOf<const char*>({"Frame/Undo", "Frame/Redo"}));
                // The step taken back or repeated may have been made with another selection.
                return false;
            default:
                // The remaining numbers, 9 to 13, make knobs the most frequent target.
                return PullKnob();
        }
        return true;
    }

    Random random{0};
};

}  // namespace

TEST_F(WildHandsTest, ChangeNothingBesideTheSelectionAndAllCanBeUndone) {
    constexpr int acts = 120;
    int edits = 0;
    // Counts the notices of changes over all seeds, for the check at the very end.
    editor.onTrackChanged.Add(editor, [&] { ++edits; });
    for (int seed = 0; seed < SeedCount(4); ++seed) {
        SCOPED_TRACE(seed);
        editor.Restart();
        random = Random(static_cast<uint64_t>(seed));
        const TrackData first = track();
        for (int act = 0; act < acts; ++act) {
            SCOPED_TRACE(act);
            const TrackData before = track();
            // Taken before the act, because an act may move or resize the selection and the
            // comparison needs both.
            const LevelEditor::TrackSelection selected = editor.selection;
            const bool keepsToSelection = Act();
            // A popup left open would lie over the board and catch the next touch.
            Popup<>::DestroyAll();
            ASSERT_NO_FATAL_FAILURE(ExpectSound(track()));
            // The shortest lap gets a new end when an edit leaves less.
            if (!keepsToSelection || track().lapLength() < TrackData::minTrackLength + 0.1f) continue;
            ASSERT_NO_FATAL_FAILURE(ExpectSameBeside(before, selected, track(), editor.selection));
        }
        // Some acts edit nothing, so this asks for more steps than there may be; an Undo with
        // nothing left must leave the track alone.
        for (int i = 0; i < acts; ++i) editor.Undo();
        ASSERT_NO_FATAL_FAILURE(ExpectSame(track(), first));
    }
    // Guards against a run in which the hands hit nothing and the other checks pass idly. With
    // four seeds it takes more than 4 * 120 / 5 = 96 changes.
    EXPECT_GT(edits, SeedCount(4) * acts / 5);
}
