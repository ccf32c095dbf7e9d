/*
 * Plays a ride through key presses alone: throttle, pause, resume and restart. The race has to be
 * loaded before there is a player, and each check compares the distance travelled with the one
 * before.
 */
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/input/Keys.h"
#include "game/developer/scenes/Ride.h"
#include "game/race/Player.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Ride, ObeysTheKeys) {
    Application application;
    Ride& ride = *Resources::Load<Template>("Scenes/Ride")->Instantiate().Find<Ride>();
    while (!ride.gameCore.isLoaded) application.RunFrame();
    const Player& player = *ride.currentPlayer();
    // The extra frame after the release lets the game see the key up before the next press.
    const auto press = [&](Key key, double seconds) {
        Keys::Press(key);
        application.RunFor(seconds);
        Keys::Release(key);
        application.RunFrame();
    };
    press(Key::Up, 3);
    const float x = player.distanceTraveled();
    EXPECT_GT(x, 15);

    press(Key::Escape, 1);
    EXPECT_LT(player.distanceTraveled(), x + 1) << "the game stands still";
    // Escape pressed again ends the pause, so that Up works once more.
    press(Key::Escape, 0.1);
    press(Key::Up, 1);
    EXPECT_GT(player.distanceTraveled(), x + 10);

    press(Key::R, 0.1);
    EXPECT_FALSE(ride.gameCore.hasRaceStarted);
    // The start lies before the zero point of the distance, so a rider put back there has a
    // negative one.
    EXPECT_LT(player.distanceTraveled(), 0);
}
