#include "engine/core/Application.h"
#include "engine/input/Keys.h"
#include "engine/ui/Text.h"
#include "game/race/HUD.h"
#include "game/race/HUDEventLog.h"
#include "game/race/HUDGame.h"
#include "game/race/HUDTools.h"
#include "game/race/TestMode.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// A player who never opened the game before rides, halts, begins anew and leaves.
TEST(RaceFlow, RidesPausesRestartsAndLeaves) {
    Application application;
    TestMode& mode = TestMode::LoadGame(RaceLevel::Generate(1), 2);
    while (!mode.isLoaded) application.RunFrame();
    EXPECT_TRUE(HUD::isShowingGame());
    const auto ride = [&](double seconds) {
        Keys::Press(Key::Up);
        application.RunFor(seconds);
        Keys::Release(Key::Up);
    };
    ride(3);
    EXPECT_TRUE(mode.gameCore.hasRaceStarted);
    EXPECT_EQ(HUD::game().positionLabel->text.substr(1), "<size=46>/3</size>");

    Hand::Click("Pause");
    EXPECT_EQ(application.clock.timeScale, 0);
    const float way = mode.currentPlayer()->distanceTraveled();
    EXPECT_GT(way, 10);
    application.RunFor(1);
    EXPECT_EQ(mode.currentPlayer()->distanceTraveled(), way);
    Hand::ClickText("KEEP RIDING");
    EXPECT_EQ(application.clock.timeScale, 1);

    Keys::Press(Key::Escape);
    Keys::Release(Key::Escape);
    application.RunFor(0.1);
    Hand::ClickText("RESTART");
    application.RunFor(0.1);
    EXPECT_FALSE(mode.gameCore.hasRaceStarted);
    EXPECT_LT(mode.currentPlayer()->distanceTraveled(), 0);

    ride(1);
    Hand::Click("Pause");
    Hand::ClickText("LEAVE");
    EXPECT_TRUE(application.isQuitting());
    EXPECT_EQ(application.clock.timeScale, 1);
    EXPECT_FALSE(HUD::isShowingGame());
}

TEST(HUDTest, TheToolsLeadBackToTheRaceThatWasShown) {
    Application application;
    GameMode& mode = SceneObject::Create("mode").Add<GameMode>();
    HUD::ShowGame(mode);
    HUD::ShowTools();
    EXPECT_FALSE(HUD::isShowingGame());
    application.RunFrame();
    Hand::ClickText("BACK TO THE RACE");
    EXPECT_TRUE(HUD::isShowingGame());
    mode.object().RemoveNow();
    HUD::ShowTools();
    HUD::tools().OnClickedGame();
    EXPECT_FALSE(HUD::isShowingGame());
}

TEST(HUDTest, MessagesFadeAfterSixSeconds) {
    Application application;
    HUDEventLog& log = HUD::eventLog();
    log.AddMessage("first");
    application.RunFor(1);
    log.AddMessage("second");
    application.RunFor(4.9);
    EXPECT_EQ(log.anchor->children().size(), 2u);
    application.RunFor(0.2);
    ASSERT_EQ(log.anchor->children().size(), 1u);
    EXPECT_EQ(log.anchor->children()[0]->FindInChildren<Text>()->text, "second");
}

}  // namespace
