/*
 * Checks which value a remotely configured setting takes: the built-in default, the server's or
 * one set on the device. Defaults are read before `SetValues` hands in the server's strings, which
 * are parsed according to the type of each setting.
 */
#include "engine/core/Application.h"
#include "game/services/GameABTests.h"

#include <gtest/gtest.h>

using Engine::TimeSpan;

TEST(GameABTests, FollowTheServerWhereItCanBeRead) {
    const Engine::Application application;
    EXPECT_EQ(GameABTests::ads.minSecondsBetweenAds.Get(), 180);
    EXPECT_EQ(GameABTests::career.expectedAttemptsRange.Get(), 0.2f);
    EXPECT_EQ(GameABTests::career.GetExpectedAttempts(9).Get(), 50);
    EXPECT_EQ(GameABTests::store.GetProperty("store_offer_4"), nullptr);

    RemoteConfigurableObject::SetValues({{"ads_min_seconds_between_ads", "soon"},
                                         {"career_expected_attempts_range", "0.5"},
                                         {"store_offer_3", "4294967298"},  // beyond 32 bits
                                         {"daily_goals_reset_time", "06:30"}});
    // "soon" is no number, so the default stays.
    EXPECT_EQ(GameABTests::ads.minSecondsBetweenAds.Get(), 180);
    EXPECT_EQ(GameABTests::career.expectedAttemptsRange.Get(), 0.5f);
    // Just the lower 32 bits are kept: 4294967298 - 4294967296 = 2.
    EXPECT_EQ(GameABTests::store.GetProperty("store_offer_3")->Get(), 2);
    EXPECT_EQ(GameABTests::dailyGoals.resetTimeOfDay.Get(), TimeSpan::Hours(6.5));
}

TEST(GameABTests, OnboardingFollowsTheDeviceBeforeTheServer) {
    Engine::Application application;
    const auto& onboarding = GameABTests::onboarding;
    EXPECT_EQ(onboarding.version(), OnboardingVersion::Verbose);
    RemoteConfigurableObject::SetValues({{"onboarding_version", "Simple"}});
    // The 7 on the device is passed over, and the server's choice holds.
    application.preferences.SetInt("onboarding", 7);
    EXPECT_EQ(onboarding.version(), OnboardingVersion::Simple);
    // A valid choice on the device wins over the server's.
    onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
    EXPECT_EQ(onboarding.version(), OnboardingVersion::NoOnboarding);
}
