#pragma once

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/economy/Wallet.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

/// A test with all tables of the game and a new player, on a Monday at noon.
class EconomyTest : public testing::Test {
protected:
    EconomyTest();

    /// Moves the server's clock.
    void Wait(Engine::TimeSpan time);
    /// Ends the program and begins it again on the same device. What is still to be saved is lost when it
    /// crashes.
    void Restart(bool crashes = false);

    ZarvoNet::Qrux::Wallet& wallet() { return Engine::Service<ZarvoNet::Qrux::Wallet>(); }

private:
    void Start();

    TemporaryFolder device;
    Engine::DateTime now;

protected:
    std::optional<Engine::Application> application;
};
