/*
 * Checks that isCheating() follows a debug win time only while it is set, whereas MarkAsCheating()
 * holds without any such setting.
 */
#include "engine/core/Application.h"
#include "game/play/BetaLogic.h"
#include "game/race/GameMode.h"

#include <gtest/gtest.h>

TEST(BetaLogic, WhoeverHasCheatedIsRememberedForGood) {
    Engine::Application application;
    EXPECT_FALSE(BetaLogic::isCheating());
    GameMode::debug().winRaceTime = 10;
    EXPECT_TRUE(BetaLogic::isCheating());
    GameMode::debug().winRaceTime = 0;
    EXPECT_FALSE(BetaLogic::isCheating());
    BetaLogic::MarkAsCheating();
    EXPECT_TRUE(BetaLogic::isCheating());
}
