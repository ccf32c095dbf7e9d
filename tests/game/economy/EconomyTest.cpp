/*
 * Starts, restarts and moves on the game for the economy tests. Start loads the catalogues, the
 * user data and the wallet from the device's folder and then sets the server's clock, which Wait
 * and Restart carry on from.
 */
#include "tests/game/economy/EconomyTest.h"

#include "game/backend/UserDataManager.h"
#include "game/economy/Catalogues.h"
#include "game/foundation/TimeUtil.h"
#include "tests/game/economy/SmallTables.h"

EconomyTest::EconomyTest() : now(Engine::DateTime::FromDate(2026, 6, 1) + Engine::TimeSpan::Hours(12)) {
    Start();
}

void EconomyTest::Start() {
    application.emplace(Engine::Application::Options{.dataFolder = device.path});
    EXPECT_EQ(LoadTables(Catalogues::Load), "");
    EXPECT_EQ(LoadTables(UserDataManager::LoadAll), "");
    EXPECT_EQ(LoadTables(ZarvoNet::Qrux::Wallet::Load), "");
    Utils::TimeUtil::UpdateServerTime(now);
}

void EconomyTest::Wait(Engine::TimeSpan time) {
    now += time;
    Utils::TimeUtil::UpdateServerTime(now);
}

void EconomyTest::Restart(bool crashes) {
    // Running on for a moment lets pending changes be saved; a crash leaves this out.
    if (!crashes) application->RunFor(0.1);
    application.reset();
    Start();
}
