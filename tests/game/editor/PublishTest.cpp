/*
 * Takes a track through publishing as a player would: drawing it, riding it, recording runs,
 * sending it to a test server and racing it from another device. The helpers build on each other:
 * OpenEditor starts the phone and leaves a low hill on a new track, BeginToPublish names the track
 * and waits for the publishing menu, and Record needs that menu on the screen. Each input is
 * followed by running the application for a while or until a condition holds. The tests then
 * compare the editor's level data with what the server and the second device show.
 */
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "game/backend/api/Tracks.h"
#include "game/editor/Editor.h"
#include "game/editor/EditorLevelOptionsPopup.h"
#include "game/editor/EditorPublishReplayMenu.h"
#include "game/editor/EditorStartPosition.h"
#include "game/editor/HUDEditor.h"
#include "game/editor/HUDReplayList.h"
#include "game/levels/DraftManager.h"
#include "game/levels/Level.h"
#include "game/levels/LevelDataFormat.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/menus/TopBar.h"
#include "game/tracks/MyTracksMenu.h"
#include "game/tracks/UserTrackMode.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/game/editor/Raise.h"
#include "tests/game/levels/OnlineTest.h"

#include <algorithm>

using namespace Engine;
using LevelEditor::Editor;

namespace {

/// Somebody who has never signed in makes a track.
class PublishTest : public OnlineTest {
protected:
    void OpenTracks() {
        TopBar::SetActive(true);
        MyTracksMenu::Open();
        application->RunFor(1);
    }
    void OpenEditor() {
        // Start comes first because the later steps run this device's application, and Raise needs
        // the editor that the click on New brings up. The hill spans 30 to 40, as Raise reaches 5
        // to either side.
        Start(phone, TestClient(*server));
        OpenTracks();
        Click("New", 3);
        Raise(35, 0.5f);
    }
    void Click(const char* path, double seconds = 1.5) {
        Hand::Click(path);
        application->RunFor(seconds);
    }
    void Type(const char* name) {
        // Hand::Type names no target, so the field has to be clicked before the name is typed.
        Click("Panel/Field");
        Hand::Type(name);
        Click("Panel/Save", 3);
    }
    /// Tries the track for some seconds; says how fast he went at first.
    float Try(double seconds) {
        Click("Frame/Ride", 3);
        const Ref rider(*FindInScenes<GameMode>()->currentPlayer());
        Keys::Press(Key::Up);
        application->RunFor(0.1);
        // Read after a tenth of a second of throttle, which tells a standing start (below 3) from
        // a flying one (above 5).
        const float speed = rider->snapshot.bike.frame.velocity.x;
        application->RunFor(seconds);
        Keys::Release(Key::Up);
        Click("Pause", 2);
        return speed;
    }
    // A menu that exists but is hidden does not count, so Record can wait for the menu to return
    // after a ride.
    static bool isInMenu() {
        const auto* menu = CurrentMenu<EditorPublishReplayMenu>();
        return menu && menu->object().isActive();
    }
    void BeginToPublish() {
        Click("Frame/Menu/More", 0.5);
        Click("Panel/Publish");
        // Only a track without a name needs this step. Whoever opens the menu again skips it,
        // which is why one test below spells out the clicks.
        Type("Dune");
        RunUntil(isInMenu);
    }
    /// Waits a moment at the gate first, for another time each.
    void Record(double wait) {
        Click("Ride/Record", 2);
        Keys::Press(Key::Up);
        // Half a second of throttle, then `wait` seconds without it, then throttle up to the
        // finish. Different waits therefore give the runs different finish times.
        application->RunFor(0.5);
        Keys::Release(Key::Up);
        application->RunFor(wait);
        Keys::Press(Key::Up);
        RunUntil(isInMenu, 60);
        Keys::Release(Key::Up);
    }
    // Keeps the order of the runs, so comparing two results checks the order as well as the times.
    static std::vector<float> times(const std::vector<std::shared_ptr<Replay>>& runs) {
        std::vector<float> all;
        for (const auto& run : runs) all.push_back(run->header.finishTime);
        return all;
    }
};

}  // namespace

TEST_F(PublishTest, OthersRaceAgainstTheRunsOfTheBuilder) {
    OpenEditor();
    EXPECT_LT(Try(10), 3);
    const HUDEditor& board = *Service<Editor>().overlay;
    EXPECT_TRUE(board.replayList->GetReplay(0)->isWhole);
    board.flyingStart->SetOn(true);
    // OnMove takes a place on the HUD, so the world point at 20 m is converted first.
    board.startPosition->OnMove(Service<Editor>().camera.TransformWorldPointToHUD({20, 3}));
    application->RunFor(1);
    EXPECT_GT(Try(1), 5);

    BeginToPublish();
    // The waits are deliberately out of order: a sorted list then shows that runs are ordered by
    // time and not by when they were recorded.
    for (const double wait : {1.0, 0.2, 2.0}) Record(wait);
    const std::vector<float> kept = times(Service<Editor>().levelData.replays);
    ASSERT_EQ(kept.size(), 3u);
    EXPECT_TRUE(std::ranges::is_sorted(kept));
    // Equal times would also count as sorted, so this makes sure that the runs really differ.
    EXPECT_LT(kept.front(), kept.back());

    // One more has to wait until there is room, however fast it is. Nothing throws it away meanwhile.
    Click("Ride/Record", 2);
    Keys::Press(Key::Up);
    // Waits for the line and not for the menu, because R has to be pressed between the two.
    RunUntil([] { return FindInScenes<GameMode>()->currentPlayer()->hasCrossedFinishLine; }, 60);
    Keys::Release(Key::Up);
    Keys::Press(Key::R);
    application->RunFor(0.1);
    Keys::Release(Key::R);
    RunUntil(isInMenu, 10);
    EXPECT_EQ(times(Service<Editor>().levelData.replays), kept);
    // Three runs are the most a track carries here, and a fourth one that waits blocks publishing
    // until one is deleted.
    EXPECT_FALSE(Hand::Find<Button>("Content/Publish").isInteractable);
    Click("Third/Delete");
    Click("Panel/Yes");
    const std::vector<float> published = times(Service<Editor>().levelData.replays);
    EXPECT_EQ(published.size(), 3u);
    // With the slowest run gone, the waiting one moves in at the front: it never let go of the
    // throttle, so it beats the fastest of the three.
    EXPECT_LT(published.front(), kept.front());

    Click("Content/Publish", 4);
    Click("ActionSuccessPopup/Panel/Ok", 4);
    EXPECT_FALSE(FindInScenes<Editor>());
    auto* tracks = CurrentMenu<MyTracksMenu>();
    ASSERT_TRUE(tracks);
    EXPECT_EQ(tracks->tabs->chosen(), 1);
    // The draft outlives its publication.
    EXPECT_EQ(Service<DraftManager>().manifest().size(), 1u);

    Start(tablet, SignUp());
    OpenTracks();
    Click("Ways/All");
    Click("Play", 5);
    auto* race = FindInScenes<UserTrackMode>();
    ASSERT_TRUE(race && race->gameCore.isLoaded);
    EXPECT_EQ(times(race->gameCore.level->levelData().replays), published);
    // Three published runs and the player himself.
    EXPECT_EQ(race->gameCore.players().size(), 4u);
}

TEST_F(PublishTest, ATrackMayBeCalledLikeAnotherOne) {
    // Asks the server anew at each call, as a client of its own, so the count does not depend on
    // what the phone believes.
    const auto published = [&] {
        return TestClient(*server).Ask<ZarvoNet::API::Qrux::GetPublishedLevels>({}).levels;
    };
    // Another account takes the name first, so that publishing from the editor meets a track of
    // the same name.
    SignUp().Upload<ZarvoNet::API::Qrux::PublishLevel>({.name = "Dune", .laps = 1, .environment = "Quarry"},
                                                       LevelDataFormat::Write(LevelData()));
    OpenEditor();
    BeginToPublish();
    Click("Content/Publish", 3);
    Click("AlertPopup/Panel/No");
    EXPECT_EQ(published().size(), 1u);

    // Whoever comes back is asked for the name again.
    Click("Back", 3);
    Click("Frame/Menu/More", 0.5);
    Click("Panel/Publish");
    RunUntil(isInMenu);
    Click("Content/Publish", 3);
    // Saves the name as it stands in the field, so the clash comes up again and can be accepted
    // this time.
    Click("Panel/Save", 3);
    Click("AlertPopup/Panel/Yes", 4);
    EXPECT_EQ(published().size(), 2u);
    for (const auto& level : published()) EXPECT_EQ(level.name, "Dune");
}

TEST_F(PublishTest, ThePlayerLearnsThatThereIsNoConnection) {
    const TestClient builder = SignUp();
    OpenEditor();
    // Follows OpenEditor, which starts the phone with a client of its own.
    SignIn(builder);
    BeginToPublish();
    // Stops only once the menu is open, so it is the publishing itself that fails.
    StopServer();
    Click("Content/Publish", 3);
    EXPECT_TRUE(dynamic_cast<GenericErrorPopup*>(Popup<>::current()));
    EXPECT_TRUE(FindInScenes<Editor>());
}

TEST_F(PublishTest, WhoHasNoRoomForMoreTracksHearsOfItBeforeHeRides) {
    const TestClient builder = SignUp();
    // Ten tracks, A to J, fill the account. The alert must then come with the menu, before any run
    // is recorded.
    for (const char letter : std::string("ABCDEFGHIJ"))
        builder.Upload<ZarvoNet::API::Qrux::PublishLevel>(
            {.name = std::string("Track ") + letter, .laps = 1, .environment = "Quarry"},
            LevelDataFormat::Write(LevelData()));
    OpenEditor();
    SignIn(builder);
    BeginToPublish();
    application->RunFor(1);
    EXPECT_TRUE(dynamic_cast<AlertPopup*>(Popup<>::current()));
}

// He does not read that he may try again, and the editor does not let him choose it in the first place.
TEST_F(PublishTest, WhatNobodyCanRideIsRefusedWithWordsThatHelp) {
    OpenEditor();
    Localisation::SetLanguage("Swedish");
    Editor& editor = Service<Editor>();
    const auto expectRefusal = [&](const std::string& term, const Localisation::Parameters& parameters = {}) {
        application->RunFor(0.5);
        auto* popup = dynamic_cast<GenericErrorPopup*>(Popup<>::current());
        // ASSERT_TRUE leaves only this lambda, not the test, but keeps a missing popup from being
        // dereferenced below.
        ASSERT_TRUE(popup) << term;
        EXPECT_EQ(popup->details->text, Localisation::Text("Server/" + term, parameters));
        popup->Close();
        application->RunFor(0.5);
    };
    // A reference to the live data: the changes below go past the editor's own checks.
    TrackData& track = editor.levelData.trackData;
    const TrackData usual = track;
    track.points.back()->position.x = 1000;
    // At 1000 m a lap, 29 laps make 29,000 m. The click for a thirtieth must be refused and leave
    // the number alone.
    track.laps = 29;
    auto* options = EditorLevelOptionsPopup::Open();
    options->Init(editor);
    application->RunFor(0.5);
    options->OnClickLapsIncrease();
    expectRefusal("The track is too long");
    EXPECT_EQ(track.laps, 29);
    options->Close();
    application->RunFor(1);
    // Set directly, past the popup that refused it, so that the ride has to refuse the track
    // itself.
    track.laps = 30;
    Click("Frame/Ride", 3);
    expectRefusal("The track is too long");

    track = TrackData(usual);
    BeginToPublish();
    Record(0);
    // Spoils the only run. The message counts from one, hence the parameter "1" for the run at
    // index 0.
    editor.levelData.replays.front()->header.didFinish = false;
    Click("Content/Publish", 4);
    expectRefusal("Run {[0]} does not fit the track", {{"0", "1"}});
}

TEST_F(PublishTest, RunsGoWithTheirShapeOfTheTrack) {
    OpenEditor();
    BeginToPublish();
    Record(0);
    EXPECT_EQ(Service<Editor>().levelData.replays.size(), 1u);
    Click("First/Watch", 2);
    EXPECT_FALSE(isInMenu());
    // Nothing is clicked here: the menu comes back by itself when the run has been watched.
    RunUntil(isInMenu);
    Click("Back", 3);
    EXPECT_TRUE(Service<Editor>().overlay->object().isActive());
    // Recorded runs follow the history of the track: Undo leaves none, Redo brings the run back.
    Service<Editor>().Undo();
    EXPECT_TRUE(Service<Editor>().levelData.replays.empty());
    Service<Editor>().Redo();
    EXPECT_EQ(Service<Editor>().levelData.replays.size(), 1u);
}
