/*
 * Edits the track through the editor's own calls, without touches, and checks the rules that edits
 * have to keep. An edit is a Change: a clip is taken from the selected stretch, its points are
 * altered, and Do puts the clip in place of areaBefore or refuses it. Undo and Redo then have to
 * restore the track, and in some tests the finish, the camera and the selection too. The last
 * tests let time run, because saving is finished only while the application runs.
 */
#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/data/Service.h"
#include "game/editor/Editor.h"
#include "game/editor/LevelTerrain.h"
#include "game/editor/TrackUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/Level.h"
#include "game/menus/Popup.h"
#include "tests/TemporaryFolder.h"
#include "tests/game/editor/TrackChecks.h"

#include <cmath>
#include <fstream>

#include <gtest/gtest.h>

using namespace LevelEditor;
using Engine::Vector3;

namespace {

class EditorTest : public testing::Test {
private:
    // Declared before the application, which takes its path, and therefore destroyed after it.
    TemporaryFolder folder;
    Engine::Application application{{.dataFolder = folder.path}};

protected:
    Editor& editor = Engine::Service<Editor>();

    const TrackData& track() const { return editor.trackData(); }
    // Raises a stretch by some metres in its middle.
    void Raise(float left, float right, float height) {
        editor.Select(left, right);
        Change change;
        change.clipAfter = TrackClip::CreateFromTrack(track(), editor.selection.area());
        // The stretch of the track that the clip replaces. It may differ in width from the clip,
        // which is how an edit makes the lap longer or shorter.
        change.areaBefore = change.clipAfter.selectedArea;
        const float middle = (left + right) / 2;
        // A point is made in the middle if there is none, so a flat stretch without inner points
        // can be raised too.
        change.clipAfter.EnsureTrackPointAt(middle)->position.y += height;
        EXPECT_TRUE(editor.Do(std::move(change)));
    }
    // Both ends are included: 0 to 25 gives 51 heights. Steps of 0.5 are exact in a float, so the
    // last one is not lost to rounding.
    std::vector<float> Heights(float from, float to) const {
        std::vector<float> heights;
        for (float x = from; x <= to; x += 0.5f) heights.push_back(track().GetElevation(x));
        return heights;
    }

    void Run(double seconds) { application.RunFor(seconds); }
};

// One edit of those that the player can make, at a random place.
void EditAtRandom(Editor& editor, Engine::Random& random) {
    const TrackData& track = editor.trackData();
    const auto number = [&](float from, float to) { return random.Float(from, to); };
    // May begin up to a metre outside the lap, so that selecting at and beyond the ends is tried
    // as well.
    const float left = number(-1, track.lapLength() + 1);
    editor.Select(left, left + (random.Int(0, 5) == 0 ? 0 : number(0.2f, track.lapLength() / 2)));
    // A stretch that lies wholly beyond the track selects nothing, and then there is no area to
    // edit.
    if (!editor.selection.hasSelection()) return;
    const Engine::Rect area = editor.selection.area();
    // A lap of 100 m with 80 m selected would keep only 20 m, too little for a race. Cut would
    // then open a popup instead of editing, so the cases below copy.
    const bool canRemove = track.lapLength() - area.width >= TrackData::minTrackLength;

    Change change;
    change.clipAfter = TrackClip::CreateFromTrack(track, area);
    change.areaBefore = change.clipAfter.selectedArea;
    // Refers into the change, so the cases below alter the clip in place. The clipboard and
    // history cases return early, as they make their edits themselves.
    TrackPoints& points = change.clipAfter.trackPoints;
    switch (random.Int(0, 12)) {
        case 0:
            return editor.clipboard.Copy();
        case 1:
            return canRemove ? editor.clipboard.Cut() : editor.clipboard.Copy();
        case 2:
            return canRemove ? editor.clipboard.Delete() : editor.clipboard.Copy();
        case 3:
            // Two hundred edits could make the lap grow without end, so nothing is inserted from
            // 500 m on.
            return track.lapLength() < 500 ? editor.clipboard.Paste() : editor.clipboard.Copy();
        case 4:
            return track.lapLength() < 500 ? editor.clipboard.Mirror() : editor.clipboard.Copy();
        case 5:
            return editor.Undo();
        case 6:
            return editor.Redo();
        case 7:  // shaped, the lap's ends included
            for (float x = area.left(); x <= area.right(); x += number(0.2f, 5)) {
                const auto point = change.clipAfter.EnsureTrackPointAt(x);
                point->position.y += number(-3, 3);
                point->controlLocalLeft.y += number(-2, 2);
            }
            break;
        case 8:  // painted
            for (const auto& point : points) point->material = static_cast<TrackMaterial>(random.Int(0, 3));
            break;
        case 9: {  // made longer or shorter, down to nothing
            const float factor = number(0, track.lapLength() < 500 ? 2 : 1);
            for (const auto& point : points) {
                // Scales about the left edge: with the edge at 20 and a factor of 0.5, a point at
                // 30 comes to 25. The handles shrink by the same factor, so the curve keeps its
                // form.
                point->position.x = area.left() + (point->position.x - area.left()) * factor;
                point->controlLocalLeft.x *= factor;
                point->controlLocalRight.x *= factor;
            }
            break;
        }
        case 10: {  // a step levelled
            const auto cliffs = LevelTerrain::FindCliffs(track, area);
            if (cliffs.empty()) return;
            // Replaces the whole change, as LevelPoints brings its own area and clip.
            change = LevelTerrain::LevelPoints(track, cliffs[0].first, cliffs[0].second);
            break;
        }
        case 11:  // broken off at its end
            // The area now reaches to the end of the track while the clip keeps a single point, so
            // all behind the selection's left edge goes.
            change.areaBefore.SetRight(track.right());
            points.resize(1);
            break;
    }
    // The answer is ignored, since a refused edit is fine here. The caller checks the track after
    // either outcome.
    editor.Do(std::move(change));
}

}  // namespace

// QRUX_SEEDS tries more of them.
TEST_F(EditorTest, NoEditBreaksTheTrackAndAllCanBeUndone) {
    for (int seed = 0; seed < SeedCount(10); ++seed) {
        SCOPED_TRACE(seed);
        editor.Restart();
        const TrackData first = track();
        // The seed alone decides the edits, so a failing seed and edit number from the trace can
        // be run again.
        Engine::Random random(static_cast<uint64_t>(seed));
        for (int edit = 0; edit < 200; ++edit) {
            SCOPED_TRACE(edit);
            EditAtRandom(editor, random);
            ASSERT_NO_FATAL_FAILURE(ExpectSound(track()));
        }
        const auto undoAll = [&] {
            // As many rounds as there were edits, which is enough for one step each. Calls beyond
            // the end of the history must do nothing.
            for (int i = 0; i < 200; ++i) editor.Undo();
        };
        const auto redoAll = [&] {
            for (int i = 0; i < 200; ++i) editor.Redo();
        };
        // The random edits may have ended with some undone. Going to the end of the history first
        // makes the last state one that redoing can reach again.
        redoAll();
        const TrackData last = track();
        undoAll();
        ASSERT_NO_FATAL_FAILURE(ExpectSame(track(), first));
        redoAll();
        ASSERT_NO_FATAL_FAILURE(ExpectSame(track(), last));
    }
}

TEST_F(EditorTest, ChangesNothingBesideTheSelection) {
    Raise(10, 20, 4);
    Raise(30, 50, -3);
    // The samples stop just outside 26 to 45. The right edge of the next edit lies on the slope of
    // the one before, where a bad seam would show.
    const auto before = Heights(0, 25), behind = Heights(45.5f, 100);
    Raise(26, 45, 7);
    EXPECT_GT(track().GetElevation(35.5f), 3);
    // A failing ASSERT leaves only this lambda, so the test goes on and the second comparison is
    // still made.
    const auto expectNear = [](const std::vector<float>& heights, const std::vector<float>& expected) {
        for (size_t i = 0; i < expected.size(); ++i) ASSERT_NEAR(heights[i], expected[i], 0.03f) << i;
    };
    expectNear(Heights(0, 25), before);
    expectNear(Heights(45.5f, 100), behind);
    EXPECT_EQ(track().lapLength(), 100);
}

TEST_F(EditorTest, WhatIsPastedMeetsTheTrackAtBothEnds) {
    Raise(10, 20, 4);
    editor.Select(10, 15);
    editor.clipboard.Copy();
    const float rise = track().GetElevation(15);
    editor.Select(60, 62);
    editor.clipboard.Paste();
    // Five metres take the place of two: 100 - 2 + 5 = 103. What is behind them is lifted by the
    // rise of the clip, so the finish is higher too.
    EXPECT_NEAR(track().lapLength(), 103, 0.001f);
    EXPECT_NEAR(track().GetElevation(60), 0, 0.01f);
    EXPECT_NEAR(track().GetElevation(65.5f), rise, 0.01f);
    EXPECT_NEAR(track().GetElevation(103), rise, 0.01f);

    EXPECT_TRUE(editor.selection.isZeroWidth());  // so that the next one follows
    // The mirrored clip goes in at 65 and falls by as much as the first rose, which brings the
    // track back to 0 at 70. The next paste rises again up to 75.
    editor.clipboard.Mirror();
    EXPECT_NEAR(track().lapLength(), 108, 0.001f);
    EXPECT_NEAR(track().GetElevation(70.5f), 0, 0.01f);
    editor.clipboard.Paste();
    EXPECT_NEAR(track().GetElevation(75.5f), rise, 0.01f);
    editor.Select(80, 90);
    // Without replacing the selection: 113 + 5 = 118, where a replacing paste would give 108.
    editor.clipboard.Paste(false);
    EXPECT_NEAR(track().lapLength(), 118, 0.001f);  // the ten metres are still there, behind it
}

TEST_F(EditorTest, NoLapGetsShorterThanARaceNeeds) {
    editor.Select(10, 80);
    editor.clipboard.Delete();
    EXPECT_EQ(track().lapLength(), 30);
    EXPECT_FALSE(editor.selection.hasSelection());
    editor.levelData.trackData.lapOffset = 27;

    // An edit of a tool may leave less; the rest is flat then.
    Change change;
    // Takes 20 m out of the 30 m lap and puts nothing in. The 10 m that remain are filled up to 30
    // again, so the finish at 27 m still has its place.
    change.areaBefore = {10, 0, 20, 0};
    change.clipAfter.selectedArea = {10, 0, 0, 0};
    EXPECT_TRUE(editor.Do(std::move(change)));
    EXPECT_EQ(track().lapLength(), 30);
    EXPECT_EQ(track().lapOffset, 27);

    editor.Select(10, 12);
    editor.clipboard.Cut();
    EXPECT_TRUE(Popup<>::isShowingPopup());
    EXPECT_EQ(track().lapLength(), 30);
    // The refused cut must not reach the clipboard either.
    EXPECT_FALSE(editor.clipboard.canPaste());

    // Two are enough, one for the tool's edit and one for the deletion, because the refused cut
    // left no step in the history.
    editor.Undo();
    editor.Undo();
    EXPECT_EQ(track().lapLength(), 100);
    EXPECT_EQ(track().lapOffset, 27);  // the player moved the finish since
}

TEST_F(EditorTest, AFinishTooFarBehindTheLapComesAlong) {
    editor.levelData.trackData.lapOffset = 90;
    editor.Select(10, 60);
    editor.clipboard.Delete();
    // The lap is 50 m now, and 45 is nine tenths of it, as 90 was of 100 m. Here the edit itself
    // moved the finish, so undoing it brings the old place back.
    EXPECT_EQ(track().lapOffset, 45);
    editor.Undo();
    EXPECT_EQ(track().lapOffset, 90);
}

TEST_F(EditorTest, StepsAreFoundAndLevelled) {
    // A flat point at the origin and another at the given distance and height. Both count: 0.3 m
    // is a step across 5 cm, while 3 m across a whole metre is none. Falling counts like rising.
    const auto pair = [](float x, float y) {
        return LevelTerrain::isCliff({}, {{x, y, 0}, {0, 0, 0}, {0, 0, 0}});
    };
    EXPECT_TRUE(pair(0.05f, 0.3f));
    EXPECT_FALSE(pair(0.05f, 0.29f));
    EXPECT_TRUE(pair(1, -3.1f));
    EXPECT_FALSE(pair(1, 3));

    editor.Select(20, 60);
    Change change;
    change.clipAfter = TrackClip::CreateFromTrack(track(), editor.selection.area());
    change.areaBefore = change.clipAfter.selectedArea;
    // Lifting all points of the clip, its ends included, leaves a step at 20 and another at 60.
    for (const auto& point : change.clipAfter.trackPoints) point->position.y += 2;
    editor.Do(std::move(change));
    editor.Select(10, 70);
    const auto cliffs = LevelTerrain::FindCliffs(track(), editor.selection.area());
    ASSERT_EQ(cliffs.size(), 2u);
    // Levels the step at 60 by lifting what is behind it, so 90 m comes to 2 as well. The step at
    // 20 stays, and 10 m remains at 0.
    editor.Do(LevelTerrain::LevelPoints(track(), cliffs[1].first, cliffs[1].second));
    EXPECT_NEAR(track().GetElevation(50), 2, 0.01f);
    EXPECT_NEAR(track().GetElevation(90), 2, 0.01f);
    EXPECT_NEAR(track().GetElevation(10), 0, 0.01f);
}

TEST_F(EditorTest, TheViewFollowsTheLapThatThePlayerShapes) {
    editor.levelData.trackData.laps = 3;
    // Counted from 0, so this is the third lap. It begins two rises of 1 m above the first, and
    // the camera has to go up by 2.
    editor.selection.lap = 2;
    const Engine::Vector2 before = editor.camera.position;
    editor.Select(90, 100);
    Change change;
    change.clipAfter = TrackClip::CreateFromTrack(track(), editor.selection.area());
    change.areaBefore = change.clipAfter.selectedArea;
    change.clipAfter.trackPoints.back()->position.y += 1;  // each lap rises by 1 m now
    editor.Do(std::move(change));
    EXPECT_EQ(editor.camera.position, before + Engine::Vector2(0, 2));
    editor.Undo();
    EXPECT_EQ(editor.camera.position, before);
    EXPECT_EQ(editor.selection.lap, 2);
}

TEST_F(EditorTest, AnEditOfTheStartMovesTheWorldAndWhatStandsInIt) {
    const Engine::Vector2 before = editor.camera.position;
    Vector3 moved(0);
    // Adds up the offsets, so that an edit and its undoing have to cancel out.
    editor.onOffset.Add([&](const Vector3& offset) { moved += offset; });
    editor.Select(0, 10);
    Change change;
    change.clipAfter = TrackClip::CreateFromTrack(track(), editor.selection.area());
    change.areaBefore = change.clipAfter.selectedArea;
    change.clipAfter.trackPoints.front()->position.y = 5;
    editor.Do(std::move(change));
    // The track's first point stays at the origin. Raising it by 5 therefore lowers all the rest
    // by 5, and the camera goes along to keep the same view.
    EXPECT_EQ(track().points.front()->position, Vector3(0));
    EXPECT_NEAR(track().GetElevation(50), -5, 0.001f);
    EXPECT_EQ(moved, Vector3(0, -5, 0));
    EXPECT_EQ(editor.camera.position, before - Engine::Vector2(0, 5));
    editor.Undo();
    EXPECT_EQ(moved, Vector3(0));
    EXPECT_EQ(editor.camera.position, before);
}

TEST_F(EditorTest, RefusesPlacesThatAreNone) {
    // Not a number, infinite, and finite but far too large. The edit at the start of each round
    // also shows that a refusal does not block the next one.
    for (const float wrong : {std::nanf(""), INFINITY, 1e7f}) {
        Raise(10, 20, 1);
        const TrackData before = track();
        Change change;
        change.clipAfter = TrackClip::CreateFromTrack(track(), {30, 0, 10, 0});
        change.areaBefore = change.clipAfter.selectedArea;
        change.clipAfter.trackPoints.front()->controlLocalRight.y = wrong;
        EXPECT_FALSE(editor.Do(std::move(change)));
        ExpectSame(track(), before);
    }
}

TEST_F(EditorTest, TheSelectionStaysOnTheTrack) {
    editor.Select(9.97f, 13.4f);
    EXPECT_NEAR(editor.selection.left(), 10, 0.001f);
    editor.Select(90, 130);
    EXPECT_NEAR(editor.selection.right(), 100, 0.001f);
    // Begins behind the end of the track, so nothing of it is left to select.
    editor.Select(100.5f, 130);
    EXPECT_FALSE(editor.selection.hasSelection());

    Raise(20, 30, 3);
    EXPECT_NEAR(editor.selection.area().bottom(), 0, 0.05f);
    EXPECT_NEAR(editor.selection.area().top(), 3, 0.05f);
    editor.Select(60, 90);
    editor.clipboard.Copy();
    editor.clipboard.Delete();
    editor.Undo();  // selects what is back
    EXPECT_NEAR(editor.selection.right(), 90, 0.001f);
    editor.Redo();
    EXPECT_TRUE(editor.selection.isZeroWidth());  // the place where it was
}

TEST_F(EditorTest, ManyEditsAreSavedTogetherAndEachDraftOnItsOwn) {
    const auto one = editor.Save();
    std::vector<Engine::Promise<>> all;
    // Read after the first save was asked for, so that only the later ones are counted.
    const int started = Engine::Service<DraftManager>().modificationCount();
    for (int i = 0; i < 10; ++i) all.push_back(editor.Save());
    EXPECT_EQ(Engine::Service<DraftManager>().modificationCount(), started);
    editor.levelData.seed = 7;
    const auto first = editor.draftMeta;
    editor.Restart();  // before the ten are served
    editor.levelData.seed = 8;
    editor.Save();
    Run(1);
    EXPECT_TRUE(one.isResolved());
    for (const auto& saved : all) EXPECT_TRUE(saved.isResolved());
    // One for the ten together and one for the new draft. The seed of 7 was set after the ten
    // calls and is still stored, so they write the draft as it is when they are served.
    EXPECT_EQ(Engine::Service<DraftManager>().modificationCount(), started + 2);
    const auto seedOf = [&](const std::shared_ptr<DraftMeta>& draft) {
        const auto level = Engine::Service<DraftManager>().Load(draft);
        Run(1);
        // Loading takes time, so a second passes first. A draft that has not come gives -1, which
        // is neither of the expected seeds.
        return level.isResolved() ? level.value().seed : -1;
    };
    EXPECT_EQ(seedOf(first), 7);
    EXPECT_EQ(seedOf(editor.draftMeta), 8);
}

TEST_F(EditorTest, TellsWhenTheDeviceRefusesAndTriesAgain) {
    const std::filesystem::path drafts = editor.draftMeta->localPath().dir;
    std::filesystem::create_directories(drafts.parent_path());
    // The stream closes at the end of this statement. With a plain file in its place the folder
    // cannot be made, and saving fails.
    std::ofstream(drafts) << "a file where the folder should be";
    const auto failed = editor.Save();
    Run(4);
    EXPECT_TRUE(failed.isRejected());
    EXPECT_TRUE(Popup<>::isShowingPopup());
    std::filesystem::remove(drafts);
    // No new Save is asked for: the editor has to try again by itself once the way is free.
    Run(10);
    EXPECT_TRUE(editor.draftMeta->localPath().Exists());
}
