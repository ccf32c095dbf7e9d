/*
 * Checks the display of a race in two ways. The first group starts generated tracks and uses the
 * screen as a player would, with clicks, touches, keys and controllers, then looks at the labels
 * and at the race behind them. The second group mostly sets values on the display directly and
 * compares the texts, positions and visible parts that result. Since parts of the display glide or
 * fade, the tests let a chosen time pass before they look.
 */
#include "engine/core/Application.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Controllers.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LocalisedText.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"
#include "game/levels/LevelFinder.h"
#include "game/play/TrackRace.h"
#include "game/race/HUD.h"
#include "game/race/HUDClickSurface.h"
#include "game/race/HUDDebugInfo.h"
#include "game/race/HUDEventLog.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDGameOpponentArrows.h"
#include "game/race/HUDSpectator.h"
#include "game/race/HUDSpectatorNetworkedGame.h"
#include "game/race/HUDTools.h"
#include "game/race/HUDVersus.h"
#include "game/race/RaceCamera.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Needs an Application made by the caller, whose frames drive the loading. The race has one racer
// more than the number given, since the player comes on top.
TrackRace& StartRace(int opponents) {
    const auto loaded = TrackRace::LoadGame(LevelFinder::Generate(1), opponents);
    while (loaded.isPending()) Application::Current().RunFrame();
    return *FindInScenes<TrackRace>();
}

// A player who never opened the game before rides, halts, begins anew and leaves.
TEST(RaceFlow, RidesPausesRestartsAndLeaves) {
    Application application;
    TrackRace& mode = StartRace(2);
    EXPECT_TRUE(HUD::isShowingGame());
    // Lets go of the key at the end, so a later restart finds the throttle free and the race
    // waits.
    const auto ride = [&](double seconds) {
        Keys::Press(Key::Up);
        application.RunFor(seconds);
        Keys::Release(Key::Up);
    };
    ride(3);
    EXPECT_TRUE(mode.gameCore.hasRaceStarted);
    // Leaves out the first character, the player's own place, which depends on the ride. Two
    // opponents and the player make three.
    EXPECT_EQ(HUD::game().positionLabel->text.substr(1), "<size=46>/3</size>");

    Hand::Click("Pause");
    EXPECT_EQ(application.clock.timeScale, 0);
    const float way = mode.currentPlayer()->distanceTraveled();
    EXPECT_GT(way, 10);
    application.RunFor(1);
    EXPECT_EQ(mode.currentPlayer()->distanceTraveled(), way);
    Hand::ClickText("KEEP RIDING");
    application.RunFor(0.3);
    EXPECT_EQ(application.clock.timeScale, 1);

    Keys::Press(Key::Escape);
    Keys::Release(Key::Escape);
    application.RunFor(0.3);
    Hand::ClickText("RESTART");
    application.RunFor(0.3);
    EXPECT_FALSE(mode.gameCore.hasRaceStarted);
    EXPECT_LT(mode.currentPlayer()->distanceTraveled(), 0);

    ride(1);
    Hand::Click("Pause");
    application.RunFor(0.3);
    Hand::ClickText("MAIN MENU");
    // Leaving from a paused race also has to set the clock going again, or whatever follows would
    // stand still.
    EXPECT_TRUE(application.isQuitting());
    EXPECT_EQ(application.clock.timeScale, 1);
    EXPECT_FALSE(HUD::isShowingGame());
}

TEST(RaceFlow, SignsAndHaltsFollowWhatThePlayerHolds) {
    Application application;
    TrackRace& mode = StartRace(0);
    // Runs a frame before reading, because the sign follows the device that was used last.
    const auto sign = [&] {
        application.RunFrame();
        return HUD::game().drivingHelp->FindInChildren<Text>()->text;
    };
    EXPECT_NE(sign().find(">UP<"), std::string::npos) << sign();
    // The button belongs to the controller with the number 3 and stays pressed, so it changes the
    // sign and then starts the race as the throttle.
    Controllers::Move(ControllerPart::SouthButton, 1, 3);
    EXPECT_NE(sign().find(">A<"), std::string::npos) << sign();
    application.RunFor(1);
    EXPECT_TRUE(mode.gameCore.hasRaceStarted);
    // Another controller going away must not halt the race. Losing number 3, which the player
    // holds, brings back the sign for the keys and halts it.
    Controllers::Remove(2);
    application.RunFrame();
    EXPECT_EQ(application.clock.timeScale, 1);
    Controllers::Remove(3);  // its battery is empty
    EXPECT_NE(sign().find(">UP<"), std::string::npos) << sign();
    application.RunFor(0.1);
    EXPECT_EQ(application.clock.timeScale, 0);

    application.RunFor(1);
    // The menu button ends the pause. The clock still has to run half a second after its release,
    // so the same press must not open the pause again.
    Controllers::Move(ControllerPart::Menu, 1, 3);
    application.RunFor(0.1);
    Controllers::Move(ControllerPart::Menu, 0, 3);
    application.RunFor(0.5);
    EXPECT_EQ(application.clock.timeScale, 1);
}

TEST(RaceFlow, BelowTheWheelsIsRoomForOneSign) {
    Application application;
    StartRace(0);
    HUDGame& hud = HUD::game();
    application.RunFor(4);  // he is told how to start
    // A newly used controller would be a reason to show its driving sign, but the hint for the
    // start already stands there and keeps the place.
    Controllers::Move(ControllerPart::LeftShoulder, 1);
    application.RunFor(0.1);
    EXPECT_TRUE(hud.startHint->isActive());
    EXPECT_FALSE(hud.drivingHelp->isActive());
}

TEST(RaceFlow, AThumbDrivesOnATouchScreen) {
    Application application;
    TrackRace& mode = StartRace(0);
    HUDGame& hud = HUD::game();
    // The buttons for a finger stay hidden until the screen is touched for the first time.
    EXPECT_FALSE(hud.raceButtons->isActive());
    Touches::Begin({133, 100}, 1);  // on the throttle
    application.RunFor(2);
    Touches::End(1);
    EXPECT_TRUE(hud.raceButtons->isActive());
    const float way = mode.currentPlayer()->distanceTraveled();
    EXPECT_GT(way, 5);
    Hand::Click("Buttons/Restart");
    EXPECT_LT(mode.currentPlayer()->distanceTraveled(), 0);
}

TEST(RaceFlow, WhoSpinsOnASlopeIsToldWhatHelps) {
    Application application;
    const auto loaded = TrackRace::LoadGame(LevelFinder::Generate(4), 0);
    while (loaded.isPending()) application.RunFrame();
    const auto isTold = [] { return HUD::game().gripHint->isActive(); };
    Keys::Press(Key::Up);
    application.RunFor(0.3);
    Keys::Press(Key::Right);
    application.RunFor(3);
    EXPECT_FALSE(isTold()) << "he still rides";
    // The rider gets stuck sooner or later, so the hint is awaited for up to 25 seconds instead of
    // at a fixed moment.
    for (int second = 0; second < 25 && !isTold(); ++second) application.RunFor(1);
    EXPECT_TRUE(isTold());
    // Letting go of the lean alone takes the hint away in the next frame, although the throttle is
    // still held.
    Keys::Release(Key::Right);
    application.RunFrame();
    EXPECT_FALSE(isTold());
    Keys::Release(Key::Up);
}

TEST(RaceFlow, ASpectatorChoosesWhomHeWatches) {
    Application application;
    TrackRace& mode = StartRace(2);
    HUD::ShowSpectator(mode, true);
    EXPECT_FALSE(HUD::isShowingGame());
    HUDSpectator& hud = HUD::spectator();
    EXPECT_FALSE(hud.challengeRow->isActive());
    application.RunFrame();
    EXPECT_EQ(hud.timeLabel->text, "");
    // Started from outside, without a throttle, so the player's own bike stays at the gate while
    // the others ride.
    mode.gameCore.StartRace();
    application.RunFor(5);
    // The player stands at the gate, so he is the last one.
    EXPECT_EQ(hud.positionLabel->text, "1<size=46>/3</size>");
    EXPECT_NE(hud.timeLabel->text, "");
    // From the leader, the button steps back to the second and the third. A further click stays
    // with the last one and does not jump to the front.
    for (const char* place : {"2", "3", "3"}) {
        Hand::Click("Cameras/Previous");
        application.RunFrame();
        EXPECT_EQ(hud.positionLabel->text.substr(0, 1), place);
    }
    Hand::Click("Cameras/Leader");
    application.RunFor(1);
    EXPECT_EQ(hud.positionLabel->text.substr(0, 1), "1");
    Hand::Click("Buttons/Restart");
    EXPECT_FALSE(mode.gameCore.hasRaceStarted);
}

TEST(RaceFlow, ASpectatorShrinksARaceOverTheNetwork) {
    Application application;
    TrackRace& mode = StartRace(2);
    HUD::ShowSpectator(mode, false, true);
    const RaceCamera& raceCamera = *mode.gameCore.raceCamera;
    const Camera& camera = *raceCamera.object().Find<Camera>();
    const SceneObject& strip = *HUD::spectator().networkedGame->topbar;
    // Half a second gives the view time to reach its new size before it is measured.
    const auto toggle = [&] {
        Hand::Click("Network/SafeArea/Size");
        application.RunFor(0.5);
    };
    toggle();
    EXPECT_LT(camera.viewport.width, 0.5f);
    EXPECT_FALSE(strip.isActive());
    Hand::Click("Frame/Cameras/Next");
    EXPECT_EQ(raceCamera.mode(), RaceCamera::Mode::SpectatePlayer);
    toggle();
    // The viewport is given in shares of the screen, so this is the full picture. It is compared
    // exactly: growing back may not leave a small rest.
    const Rect screen{0, 0, 1, 1};
    EXPECT_EQ(camera.viewport, screen);
    EXPECT_TRUE(strip.isActive());
    // Shrinks the view once more, so that the change to the game's own display has something to
    // undo.
    toggle();
    HUD::ShowGame(mode);
    EXPECT_EQ(camera.viewport, screen);
}

TEST(HUDTest, TheToolsLeadBackToTheRaceThatWasShown) {
    Application application;
    // A bare mode without a level is enough here, since the display only has to remember which
    // race it belonged to.
    GameMode& mode = SceneObject::Create("mode").Add<GameMode>();
    HUD::ShowGame(mode);
    HUD::ShowTools();
    EXPECT_FALSE(HUD::isShowingGame());
    application.RunFrame();
    Hand::ClickText("BACK TO THE RACE");
    EXPECT_TRUE(HUD::isShowingGame());
    // With the race gone there is nothing to go back to, so the button must not bring up the
    // display of a race.
    mode.object().RemoveNow();
    HUD::ShowTools();
    HUD::tools().OnClickedGame();
    EXPECT_FALSE(HUD::isShowingGame());
}

TEST(HUDTest, ShowsWhatTheRaceTells) {
    Application application;
    HUDGame& hud = HUD::game();
    hud.SetPosition(11, 12);
    EXPECT_EQ(hud.positionLabel->text, "11<size=46>/12</size>");
    hud.SetPosition(1, 1);
    EXPECT_FALSE(hud.positionPlate->isActive());
    hud.SetLap(2, 3);
    EXPECT_EQ(hud.lapLabel->object().Find<Text>()->text, "LAP 2/3");
    // Minutes, seconds and thousandths: 754.25 is 12 times 60 plus 34.25. The value 7000 would be
    // 116 minutes and 40 seconds, which exceeds two digits, so the display stops at its highest
    // time.
    const std::pair<float, const char*> times[] = {
        {0, "0:00.000"}, {65.4f, "1:05.400"}, {754.25f, "12:34.250"}, {7000, "99:59.999"}};
    for (const auto& [time, text] : times) {
        hud.SetTime(time);
        EXPECT_EQ(hud.timeLabel->text, text);
    }
}

TEST(HUDTest, TellsHowToDriveUntilThePlayerHasDriven) {
    Application application;
    GameMode& mode = SceneObject::Create("mode").Add<GameMode>();
    HUD::ShowGame(mode);
    HUD::game().SetProgress(0.05f);
    EXPECT_TRUE(HUD::game().drivingHelp->isActive());
    // Progress 0.05 is too little to count as having driven, while 0.2 is enough. The help is
    // checked after the display has been shown again, which is when it must stay away.
    HUD::game().SetProgress(0.2f);
    HUD::ShowGame(mode);
    EXPECT_FALSE(HUD::game().drivingHelp->isActive());
}

TEST(HUDTest, AnArrowPointsAtWhoeverIsOutOfSight) {
    Application application;
    HUDGameOpponentArrows& arrows = *HUD::game().opponentArrows;
    application.RunFrame();
    const auto height = [&] { return arrows.rightArrow->Find<Rectangle>()->position().y; };
    using Side = HUDGameOpponentArrows::ArrowSide;
    arrows.SetLeadArrows(Side::Right, 12, {0, 5});  // right above
    application.RunFrame();
    EXPECT_EQ(arrows.rightText->text, "12m");
    EXPECT_EQ(height(), 320) << "at the edge at once";
    // The goal moves from 320 to 100, a way of 220. In a frame of 1/60 second the arrow covers
    // 5/60 of it, about 18.3, and stands near 301.7.
    arrows.SetLeadArrows(Side::Right, 12, {64, 10});
    application.RunFrame();
    EXPECT_NEAR(height(), 320 - 220 * 5 / 60.0, 0.1) << "it glides to 100";
    arrows.Hide();
    application.RunFrame();
    EXPECT_FALSE(arrows.rightArrow->isActive());
}

TEST(HUDTest, TheFasterOfTwoStandsAbove) {
    Application application;
    HUDVersus& versus = *HUD::game().versus;
    versus.object().SetActive(true);
    using Time = std::optional<double>;
    // An empty time means that nobody has set one, and its text is empty. The faster side shows
    // its full time and the slower one its distance: 62.5 against 63 gives 1:02.500 and +0.50.
    // With equal times the opponent stands above.
    struct Case {
        Time yours, opponents;
        const char *yourText, *opponentText;
        bool areYouAbove;
    };
    const Case cases[] = {{{}, {}, "", "", true},
                          {62.5, {}, "1:02.500", "", true},
                          {{}, 63, "", "1:03.000", false},
                          {62.5, 63, "1:02.500", "+0.50", true},
                          {63, 63, "0.00", "1:03.000", false},
                          {63.25, 63, "+0.25", "1:03.000", false}};
    for (const Case& times : cases) {
        SCOPED_TRACE(std::string(times.yourText) + ", " + times.opponentText);
        // Clears the time of the case before. A worse time does not replace a better one, so 63
        // after 62.5 would otherwise be ignored.
        versus.SetYourBestTime({});
        versus.SetYourBestTime(times.yours);
        versus.SetOpponentBestTime(times.opponents);
        // The rows need about a second to change places, so their heights are compared after that.
        application.RunFor(1.1);
        EXPECT_EQ(versus.yourTime->text, times.yourText);
        EXPECT_EQ(versus.opponentTime->text, times.opponentText);
        const auto heightOf = [](Rectangle& row) { return row.worldCorners()[0].y; };
        EXPECT_EQ(heightOf(*versus.yourRow) > heightOf(*versus.opponentRow), times.areYouAbove);
    }
    // 70 is slower than the 63.25 left by the last case, so the text keeps the old distance to 63.
    versus.SetYourBestTime(70);
    EXPECT_EQ(versus.yourTime->text, "+0.25") << "only a better time counts";
}

TEST(HUDTest, AClickSurfaceIsAtLeastAsWideAsAFinger) {
    Application application;
    SceneObject& canvas = SceneObject::Create("Canvas").Add<Canvas>().object();
    auto& surface = SceneObject::Create("Surface", &canvas).Add<Rectangle>();
    // At half scale a width of 20 covers 10 dots on the screen. The surface therefore needs twice
    // the width of a finger in its own units.
    surface.object().transform.SetLocalScale(Vector3(0.5f));
    surface.SetSize({20, 80});
    surface.object().Add<HUDClickSurface>();
    application.RunFrame();
    // One centimetre in dots, as an inch has 2.54 of them. At 254 dots per inch that is 100, so
    // the width grows from 20 to 200, while the height is left alone.
    const float finger = Screen::dotsPerInch() / 2.54f;
    EXPECT_NEAR(surface.size().x, 2 * finger, 0.01f);
    EXPECT_EQ(surface.size().y, 80);
}

TEST(HUDTest, DevelopersSeeValuesAndTheFrameRate) {
    Application application;
    *HUDDebugInfo::shouldShow = true;
    // The flag is on while the display is first asked for and is put back right after, so it does
    // not reach into other tests.
    HUDDebugInfo& info = *HUD::game().debugInfo;
    *HUDDebugInfo::shouldShow = false;
    const size_t rows = info.object().children().size();
    info.Show("Speed", "12");
    // The same name again changes the value in its row, so two calls add a single row.
    info.Show("Speed", "13");
    ASSERT_EQ(info.object().children().size(), rows + 1);
    EXPECT_EQ(Hand::Find<Text>("Debug/HUDDebugInfoField/Value").text, "13");
    application.RunFor(0.6);
    EXPECT_EQ(Hand::Find<Text>("Fps/Value").text, "60.00");
}

TEST(HUDTest, MessagesFadeAfterSixSeconds) {
    Application application;
    HUDEventLog& log = HUD::eventLog();
    log.AddMessage("first");
    application.RunFor(1);
    log.AddMessage("second");
    // The first message is now 5.9 seconds old and still there. After 0.2 more it has passed six
    // seconds, while the second one, at 5.1, remains.
    application.RunFor(4.9);
    EXPECT_EQ(log.anchor->children().size(), 2u);
    application.RunFor(0.2);
    ASSERT_EQ(log.anchor->children().size(), 1u);
    EXPECT_EQ(log.anchor->children()[0]->FindInChildren<Text>()->text, "second");
}

}  // namespace
