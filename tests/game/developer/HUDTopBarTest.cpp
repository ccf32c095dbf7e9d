/*
 * Presses the buttons of the top bar and checks where they lead. Home closes an open panel before
 * it calls back, a locked button brings an alert, and the shop button moves on from one menu to
 * the next.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "game/developer/HUDTopBar.h"
#include "game/developer/RiderCustomizeMenu.h"
#include "game/menus/AlertPopup.h"
#include "game/tracks/MyTracksMenu.h"
#include "tests/flows/CurrentMenu.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(HUDTopBar, LeadsHomeStepByStep) {
    Application application;
    auto& bar = Service<HUDTopBar>();
    int timesHome = 0;
    bar.Show(HUDTopBar::Mode::Menu, [&] { ++timesHome; });
    bar.OnClickSettings();
    bar.OnClickHome();
    EXPECT_EQ(bar.view(), HUDTopBar::View::None);
    EXPECT_EQ(timesHome, 0) << "the panel goes first";
    // With the panel closed, the second press reaches the callback given to Show.
    bar.OnClickHome();
    EXPECT_EQ(timesHome, 1);

    bar.OnClickChat();
    EXPECT_EQ(bar.view(), HUDTopBar::View::None);
    ASSERT_TRUE(FindInScenes<AlertPopup>()) << "it is locked";
    FindInScenes<AlertPopup>()->Close();
    application.RunFor(1);

    bar.Show(HUDTopBar::Mode::Menu);
    bar.OnClickShop();
    application.RunFor(1);
    EXPECT_TRUE(CurrentMenu<RiderCustomizeMenu>());
    // The same button pressed in the rider menu opens the tracks menu.
    bar.OnClickShop();
    application.RunFor(1);
    EXPECT_TRUE(CurrentMenu<MyTracksMenu>());
}
