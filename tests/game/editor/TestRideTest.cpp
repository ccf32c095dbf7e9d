/*
 * Checks test rides from the editor: entering and leaving them, which rides are kept and in what
 * order, where a ride begins and which keys steer it. The tests go through the same cycle: Enter
 * clicks Ride and waits for the EditorTestMode, Ride holds the throttle, and Leave returns to the
 * board, where the replay list and the start marker in the overlay show the outcome. The rider
 * exists only during a ride, so rider() needs Enter first. Some tests skip the riding and put
 * made-up rides into the list or change the level data directly.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/draw/Window.h"
#include "game/editor/EditorLevelOptionsPopup.h"
#include "game/editor/EditorStartPosition.h"
#include "game/editor/EditorTestMode.h"
#include "game/editor/HUDReplayList.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/race/PlayerInput.h"
#include "tests/flows/Flaws.h"
#include "tests/game/editor/BoardTest.h"
#include "tests/game/editor/Raise.h"

#include <cmath>

using namespace Engine;
using LevelEditor::EditorTestMode;

namespace {

/// Rides on the flat track of a new draft.
class TestRideTest : public BoardTest {
protected:
    void RunFor(double seconds) { Application::Current().RunFor(seconds); }
    EditorTestMode& Enter() {
        Hand::Click("Frame/Ride");
        RunFor(4);
        return *FindInScenes<EditorTestMode>();
    }
    // Looked up at each call and not kept, since every ride has its own mode and player.
    static Player& rider() { return *FindInScenes<EditorTestMode>()->currentPlayer(); }
    void Ride(double seconds) {
        Keys::Press(Key::Up);
        RunFor(seconds);
        Keys::Release(Key::Up);
    }
    // An empty ride; what it achieved is for the caller to fill in.
    static HUDReplayList::Ride NewRide() {
        return std::make_shared<LevelEditor::TestRide>(LevelEditor::TestRide{Replay(0), {}});
    }
    void Leave() {
        Hand::Click("Pause");
        RunFor(2);
    }
};

}  // namespace

TEST_F(TestRideTest, KeepsWhatCameToTheFinish) {
    Enter();
    EXPECT_FALSE(overlay.object().isActive());
    Ride(20);
    // Restarts without leaving, and the ride that was finished before still has to be in the list.
    Press(Key::R);
    Ride(20);
    EXPECT_TRUE(rider().hasCrossedFinishLine);
    Hand::Click("Finished/Leave");
    RunFor(2);
    EXPECT_TRUE(overlay.object().isActive());
    ASSERT_EQ(overlay.replayList->rides().size(), 2u);
    EXPECT_TRUE(overlay.replayList->rides()[0]->isWhole);
    EXPECT_TRUE(overlay.replayList->IsReplayValidForPublishing(0));
    // A spike of 20 m between 9 and 11 makes it another track, so neither ride may be published
    // with it.
    Raise(10, 20, 1);
    EXPECT_FALSE(overlay.replayList->IsReplayValidForPublishing(0));
    EXPECT_FALSE(overlay.replayList->IsReplayValidForPublishing(1));
}

TEST_F(TestRideTest, HaltsWhileThePlayerLooksAtAnotherWindow) {
    Enter();
    Ride(1);
    Service<Window>().hasFocus = false;
    // Gives the pause time to set in before the clock is read.
    RunFor(0.5);
    const float time = rider().raceTime;
    RunFor(1);
    EXPECT_EQ(rider().raceTime, time);
    Service<Window>().hasFocus = true;
    // Getting the focus back is not enough; the player has to resume the ride himself.
    Hand::Click("Panel/Resume");
    RunFor(1);
    EXPECT_GT(rider().raceTime, time);
    Press(Key::Escape);  // which leaves at once, as the line at the gate says
    RunFor(2);
    EXPECT_TRUE(overlay.object().isActive());
}

TEST_F(TestRideTest, TheListHasTheBestRidesOnTheTrackAsItIs) {
    const auto add = [&](float finishTime, float distance, bool isWhole) {
        const auto ride = NewRide();
        ride->isWhole = isWhole;
        // A finish time of 0 stands for a ride that did not reach the finish.
        ride->replay.header.didFinish = finishTime > 0;
        ride->replay.header.finishTime = finishTime;
        ride->replay.header.distanceTraveled = distance;
        overlay.replayList->AddReplay(ride);
    };
    const auto times = [&] {
        std::vector<float> all;
        for (const auto& ride : overlay.replayList->rides()) all.push_back(ride->replay.header.finishTime);
        return all;
    };
    add(0, 80, false);
    add(9, 110, false);
    add(7, 100, false);
    add(0, 90, false);
    // Four rides went in and three are kept: those that finished, the fastest first, then one that
    // did not.
    EXPECT_EQ(times(), std::vector<float>({7, 9, 0}));
    // A whole ride comes before faster ones that are not whole, and the last in the list drops
    // out.
    add(20, 100, true);
    EXPECT_EQ(times(), std::vector<float>({20, 7, 9}));
    Raise(10, 20, 1);
    add(0, 50, false);
    add(30, 100, true);
    // Rides on the track as it is now come first, even the unfinished one. Of the older ones only
    // the best, the whole ride of 20, still has room.
    EXPECT_EQ(times(), std::vector<float>({30, 0, 20}));
}

TEST_F(TestRideTest, NothingOnTheBoardCoversTheListOfRides) {
    for (int i = 0; i < 3; ++i) overlay.replayList->AddReplay(NewRide());
    editor.Select(70, 80);
    // Looks at the finish from several heights, as the markers on the board move across the list
    // with the view.
    for (const float height : {0.f, -4.f, -12.f, -20.f}) {  // of the view over the finish
        editor.camera.position = {85, height};
        Run(3);
        for (const std::string& flaw : FindFlaws()) EXPECT_EQ(flaw.find("Rides"), flaw.npos) << flaw;
    }
    Hand::Click("Rides/Best/Delete");
    EXPECT_EQ(overlay.replayList->rides().size(), 2u);
}

TEST_F(TestRideTest, BeginsInMotionWhereTheMarkerStands) {
    overlay.flyingStart->SetOn(true);
    DragBy("StartPosition/Pin", {400, 0});
    RunFor(1);
    const float x = overlay.startPosition->start().x;
    EXPECT_GT(x, 8);
    Enter();
    const auto place = [] { return rider().snapshot.bike.rearWheel.position.x; };
    const auto speed = [] { return rider().snapshot.bike.frame.velocity.x; };
    EXPECT_NEAR(place(), x, 1.5f);
    // The bike stands still until the throttle is opened, and then has its speed within a tenth of
    // a second.
    EXPECT_TRUE(rider().hasStopped());
    Ride(0.1);
    EXPECT_GT(speed(), 10);
    Ride(1);
    // A restart leads back to the marker, not to the gate.
    Hand::Click("Restart");
    RunFor(0.5);
    EXPECT_NEAR(place(), x, 1.5f);
    Ride(2);
    Leave();

    // Now there is a ride to go on with.
    ASSERT_EQ(overlay.replayList->rides().size(), 1u);
    // Not whole, because it began at the marker and not at the gate.
    EXPECT_FALSE(overlay.replayList->rides()[0]->isWhole);
    DragBy("StartPosition/Pin", {200, 0});
    RunFor(1);
    const auto start = overlay.startPosition->start();
    // Further along, the marker lies on the path of the last ride, so the start takes over that
    // ride and the time it had reached there.
    ASSERT_TRUE(start.ride);
    EXPECT_GT(start.time, 0.2f);
    Enter();
    EXPECT_GT(place(), x + 3);
    EXPECT_TRUE(rider().hasStopped());
    // The clock goes on from the earlier ride instead of starting at zero.
    EXPECT_NEAR(rider().raceTime, start.time, 0.2f);
    Ride(0.1);
    EXPECT_GT(speed(), 10);
    Ride(10);
    EXPECT_TRUE(rider().hasCrossedFinishLine);
    Leave();
    // Reaching the finish does not make a ride whole when it began on the way.
    EXPECT_FALSE(overlay.replayList->rides()[0]->isWhole);
    EXPECT_TRUE(overlay.replayList->rides()[0]->replay.header.didFinish);
}

TEST_F(TestRideTest, LeadsBackToTheBoardWhenTheTrackCannotBeBuilt) {
    float& height = editor.levelData.trackData.points.front()->position.y;
    // Set through a reference to the live data, so no check of the editor stops it before the ride
    // is built.
    height = NAN;
    Hand::Click("Frame/Ride");
    RunFor(3);
    EXPECT_TRUE(overlay.object().isActive());
    EXPECT_TRUE(dynamic_cast<GenericErrorPopup*>(Popup<>::current()));
    Popup<>::current()->Close();
    RunFor(1);
    height = 0;
    // The failed attempt must not keep a later one from working.
    Enter();
    EXPECT_TRUE(FindInScenes<EditorTestMode>());
}

TEST_F(TestRideTest, TheMarkerOnlyStaysWhereABikeCanStand) {
    const auto place = [&] { return overlay.startPosition->start().x; };
    DragBy("StartPosition/Pin", {500, 0});
    RunFor(1);
    const float before = place();
    EXPECT_GT(before, 10);
    // Puts a hill of 3 m, 4 m wide, right under the marker, which has to give way backwards by 1
    // to 6 m.
    Raise(before, 3, 2);
    RunFor(1);
    EXPECT_LT(place(), before - 1);
    EXPECT_GT(place(), before - 6);

    // Pulled far up off the track, the marker returns to the gate.
    DragBy("StartPosition/Pin", {0, 400});
    EXPECT_TRUE(overlay.startPosition->start().isAtGate());
}

TEST_F(TestRideTest, RidesWithTheKeysThatThePlayerHasBound) {
    const auto bind = [&](const char* button, Key key) {
        Hand::Click(button);
        EXPECT_TRUE(Service<PlayerInput>().isListening());
        Press(key);
    };
    // How far the bike gets in three seconds with this key alone, which shows whether the key
    // works as the throttle.
    const auto distanceWith = [&](Key key) {
        Enter();
        Keys::Press(key);
        RunFor(3);
        Keys::Release(key);
        const float distance = rider().distanceTraveled();
        Leave();
        return distance;
    };
    const auto showKeys = [&] {
        auto* options = EditorLevelOptionsPopup::Open();
        options->Init(editor);
        RunFor(1);
        options->OnClickBindKeys();
        Run();
    };
    showKeys();
    // No key follows, and the next click listens for the throttle instead. The brake must keep its
    // five bindings.
    Hand::Click("Rebinding/Brake");
    bind("Rebinding/Throttle", Key::Enter);  // which presses buttons at other times
    // Escape ends the listening without binding anything, and must not close the popup either.
    bind("Rebinding/LeanLeft", Key::Escape);
    EXPECT_FALSE(Service<PlayerInput>().isListening());
    EXPECT_TRUE(Popup<>::isShowingPopup());
    bind("Rebinding/LeanLeft", Key::T);
    // A new key is added behind the existing ones.
    EXPECT_EQ(Service<PlayerInput>().leanLeft.bindings.back(), Binding(Key::T));
    EXPECT_EQ(Service<PlayerInput>().brake.bindings.size(), 5u);
    Hand::Click("Panel/Close");
    RunFor(1);
    // The next use creates the service anew, so the key can only work if the binding was stored.
    Service<PlayerInput>().RemoveNow();  // as if the game began anew
    EXPECT_GT(distanceWith(Key::Enter), 10);

    showKeys();
    Hand::Click("Rebinding/Clear");
    Hand::Click("Panel/Close");
    RunFor(1);
    // Once the bindings are cleared, Enter no longer moves the bike.
    EXPECT_LT(distanceWith(Key::Enter), 1);
}
