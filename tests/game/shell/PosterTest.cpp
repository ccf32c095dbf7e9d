/*
 * Shows a poster in place of an ad and tries to leave it too early and then in time.
 */
#include "engine/core/Application.h"
#include "game/shell/Posters.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Posters, CanBeClosedAfterAWhile) {
    Application application;
    Posters posters;
    ASSERT_TRUE(posters.Load("interstitial").isResolved());
    const Promise<bool> closed = posters.Show("interstitial", "level_complete");
    application.RunFor(4);
    // This attempt after 4 seconds is ignored, not remembered: at 5.5 seconds the poster is still
    // open. Then a click closes it.
    Popup<>::current()->OnBack();
    application.RunFor(1.5);
    EXPECT_TRUE(closed.isPending()) << "it had not been there for long enough";
    Hand::Click("Close");
    application.RunFor(1);
    EXPECT_TRUE(closed.isResolved());
    EXPECT_FALSE(Popup<>::isShowingPopup());
}
