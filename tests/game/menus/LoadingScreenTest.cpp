/*
 * Tests the screens that cover the game while something loads: how they open and close, when their
 * callbacks run, and what happens when one call comes in the middle of another. The tests let time
 * pass through RunFrame and RunFor, so that each check looks at a chosen moment of a fade.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/ScreenFade.h"
#include "game/versus/VersusLoadingScreen.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(LoadingScreens, CoverAndUncover) {
    Application application;
    application.clock.timeScale = 0;  // as when a paused race is left
    LoadingScreen& screen = Service<LoadingScreen>();
    screen.Close();
    application.RunFrame();
    EXPECT_FALSE(screen.object().isActive());

    int covered = 0, uncovered = 0;
    const auto open = [&] {
        LoadingScreen::Open().InitCareer("", "Slipstone").onFadeInComplete = [&] { ++covered; };
        screen.onFadeOutComplete = [&] { ++uncovered; };
    };
    open();
    const auto promise = screen.fadeInCompletePromise();
    screen.Close();  // waits until everything is covered, so that nobody waits in vain
    application.RunFor(1);
    EXPECT_TRUE(promise.isResolved());
    EXPECT_EQ(covered, 1);
    EXPECT_EQ(uncovered, 1);
    EXPECT_FALSE(screen.object().isActive());

    open();
    application.RunFor(1);
    screen.Close();
    open();  // calls that off, and everything is covered already
    application.RunFrame();
    // The second opening made it 2, and the third makes it 3 within a single frame. The closing
    // was called off, so uncovered stays at 1.
    EXPECT_EQ(covered, 3);
    application.RunFor(1);
    EXPECT_EQ(uncovered, 1);
    EXPECT_TRUE(screen.object().isActive());
}

TEST(LoadingScreens, PicturesGetSharpAgainHoweverLongItTakesToLoad) {
    Application application;
    LoadingScreen& screen = LoadingScreen::Open();
    application.RunFor(1);
    auto& quality = Service<QualityChooser>();
    // Twenty pictures of 0.1 s each are slow enough to lower the quality, which closing the screen
    // brings back.
    for (int picture = 0; picture < 20; ++picture) quality.AddTime(picture, 0.1);
    ASSERT_FALSE(quality.isFinest());
    screen.Close();
    application.RunFrame();
    EXPECT_TRUE(quality.isFinest());
}

TEST(LoadingScreens, APlainFadeTurnsAroundHalfWay) {
    Application application;
    std::string story;
    application.RunFrame();
    ScreenFade::Show([&] { story += "a"; });
    application.RunFor(0.25);
    ScreenFade::Show([&] { story += "b"; });
    // A fade takes about half a second, so after 0.25 s the colour is half there.
    EXPECT_NEAR(Service<ScreenFade>().fadeImage->colour.a, 0.5, 0.05);
    ScreenFade::Hide([&] { story += "c"; });  // who waited for the colour does so in vain
    // From half way back only about 0.25 s are left, so 0.28 s are enough. The callbacks a and b
    // are dropped.
    application.RunFor(0.28);
    EXPECT_EQ(story, "c");
    ScreenFade::Show([&] { story += "d"; });
    ScreenFade::Show([&] { story += "e"; });
    // Two calls in the same direction both get their callback, in the order of the calls.
    application.RunFor(0.6);
    EXPECT_EQ(story, "cde");
}

TEST(LoadingScreens, AFrozenScreenIsCoveredAtOnce) {
    Application application;
    std::string story;
    application.RunFrame();
    ScreenFade::Freeze([&] { story += "a"; });
    ScreenFade::Freeze([&] { story += "b"; });
    EXPECT_EQ(story, "");  // who asked for it may go with the old scene
    application.RunFrame();
    EXPECT_EQ(story, "ab");
    ScreenFade::Hide([&] { story += "c"; });
    application.RunFor(0.6);
    EXPECT_EQ(story, "abc");
}

TEST(LoadingScreens, OnlyQuickTapsMakeTheWheelRollAway) {
    Application application;
    VersusLoadingScreen& screen = VersusLoadingScreen::Open().InitStandard();
    application.RunFor(0.5);
    // Taps with a pause after each, then gives the wheel 1.5 s to roll before reading how far it
    // has moved.
    const auto tap = [&](int times, double seconds) {
        for (int i = 0; i < times; ++i) {
            screen.OnClickWheelSpinner();
            application.RunFor(seconds);
        }
        application.RunFor(1.5);
        return screen.spinnerWheel->shift.x;
    };
    EXPECT_EQ(tap(15, 1), 0);
    // InitStandard on a screen that is already open puts it back to its start, here the label and
    // further down the wheel.
    EXPECT_EQ(screen.InitStandard().opponentTrophyLabel->text, "???");
    EXPECT_GT(tap(11, 0.05), 640);
    screen.OpponentFound("", "<b>Dax</b>");
    EXPECT_TRUE(screen.opponentAvatar->isActive());
    EXPECT_EQ(screen.InitStandard().spinnerWheel->shift.x, 0);
}
