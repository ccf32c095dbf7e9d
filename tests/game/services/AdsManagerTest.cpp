/*
 * Drives the ads service with a fake network whose answers the test decides itself. A show leaves
 * a pending promise in `shown`, and the test settles it, at which point the service must settle
 * its own promise and let the sound go on. The fixture hands the fake over and keeps a plain
 * pointer to it, so the service has to live as long as the test uses `network`. Time is moved by
 * hand or by running frames.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/sound/AudioOutput.h"
#include "game/services/AdsManager.h"
#include "game/services/GameABTests.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

struct TestNetwork : AdNetwork {
    std::string ready;
    int loads = 0;
    bool canLoad = true;
    std::optional<Deferred<bool>> shown;

    Promise<> Load(const std::string& adUnitId) override {
        // Counts interstitials alone, so that loads of other units cannot disturb the test of the
        // waiting times.
        loads += adUnitId == "interstitial";
        if (!canLoad) return Promise<>::Rejected("Nothing there");
        // Ids are strung together and looked up as substrings. Nothing is taken out again, so a
        // unit stays ready after it has been shown.
        ready += adUnitId;
        return Promise<>::Resolved();
    }
    bool IsReady(const std::string& adUnitId) const override {
        return ready.find(adUnitId) != std::string::npos;
    }
    Promise<bool> Show(const std::string&, const std::string&) override { return shown.emplace().promise(); }
    void Hide() override {}
};

class AdsManagerTest : public testing::Test {
protected:
    AdsManagerTest() {
        auto own = std::make_unique<TestNetwork>();
        network = own.get();
        ads.Initialize(std::move(own));
        application.RunFrame();
    }

    /// What becomes of a finished race: 's' for a break, '.' for none, 'x' for none that is due.
    char Finish(float secondsLater) {
        ads.DebugAddTimeSinceLastSeenAd(secondsLater);
        network->shown.reset();
        const Promise<> promise = ads.LevelCompleted();
        if (!network->shown) return promise.isRejected() ? 'x' : '.';
        EXPECT_TRUE(Service<AudioOutput>().isPaused());
        network->shown->Resolve(false);
        EXPECT_TRUE(promise.isResolved());
        EXPECT_FALSE(Service<AudioOutput>().isPaused());
        return 's';
    }

    Application application;
    AdsManager& ads = Service<AdsManager>();
    TestNetwork* network;
};

}  // namespace

TEST_F(AdsManagerTest, BreaksComeAfterEnoughRacesAndEnoughTime) {
    const auto finish = [this](std::initializer_list<float> times) {
        std::string result;
        for (const float time : times) result += Finish(time);
        return result;
    };
    // The first break comes with the third race and then with every second one, as long as enough
    // seconds have passed.
    EXPECT_EQ(finish({200, 0, 0, 200, 200, 200, 200}), "..sxsxs");
    // One that is due too early waits for its time, and the races until then do not count.
    EXPECT_EQ(finish({0, 0, 100, 100, 200, 200}), "x..sxs");
    // A count of zero turns the breaks off, however much time goes by.
    RemoteConfigurableObject::SetValues({{"ads_levels_before_all_other_ads", "0"}});
    EXPECT_EQ(finish({200, 200, 200, 200}), "xxxx");
}

TEST_F(AdsManagerTest, TheGameIsHeardAgainHoweverABreakEnds) {
    const Promise<> first = ads.DebugShowInterstitial();
    const Promise<> second = ads.DebugShowInterstitial();
    EXPECT_TRUE(first.isRejected());
    // The first request has failed, but the second is still open, so the sound must not come back
    // yet.
    EXPECT_TRUE(Service<AudioOutput>().isPaused());
    network->shown->Reject("It cannot be shown");
    EXPECT_TRUE(second.isRejected());
    EXPECT_FALSE(Service<AudioOutput>().isPaused());
}

TEST_F(AdsManagerTest, OnlyWhoHasSeenEnoughIsRewarded) {
    for (const bool isEarned : {false, true}) {
        const Promise<> reward = ads.RewardedMainMenu();
        application.RunFor(600);  // he may leave it open for as long as he likes
        network->shown->Resolve(isEarned);
        EXPECT_EQ(reward.isResolved(), isEarned);
    }
}

TEST_F(AdsManagerTest, WhatCannotBeLoadedIsTriedAgainLaterAndLater) {
    network->canLoad = false;
    ads.DebugShowInterstitial();
    network->shown->Resolve(false);  // asks for the next one
    application.clock.timeScale = 60;
    // The waits fit a delay that doubles from 2 seconds but is at least 300. The eight from 2 to
    // 256 are lifted to 300, and the ninth is 512.
    for (const int delay : {300, 300, 300, 300, 300, 300, 300, 300, 512, 1024}) {
        const double start = application.clock.time;
        // Runs until the next attempt, without a limit. The time is read at the end of a frame,
        // hence the tolerance of 2 seconds.
        for (const int before = network->loads; network->loads == before;) application.RunFrame();
        EXPECT_NEAR(application.clock.time - start, delay, 2);
    }
}
