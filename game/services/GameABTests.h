#pragma once

#include "game/services/RemoteConfigurableObject.h"

#include <array>
#include <cstdint>
#include <string_view>

#include <boost/describe/enum.hpp>

/// How much the tutorials say.
enum class OnboardingVersion : int32_t { Default, Verbose, Simple, NoOnboarding };
BOOST_DESCRIBE_ENUM(OnboardingVersion, Default, Verbose, Simple, NoOnboarding)

/// All values that the server can change. They are read where they are needed, so a new one holds at once.
namespace GameABTests {

using RemoteConfigurableObject::Property;

struct Global {
    /// Stands before the names of the settings of replays.
    Property<std::string> replaySettingsPrefix{"global_replay_settings_prefix"};
};

struct Onboarding {
    Property<std::string> versionProperty{"onboarding_version"};

    OnboardingVersion version() const;
    /// Default when this device follows the server.
    OnboardingVersion debugOverrideVersion() const;
    void SetDebugOverrideVersion(OnboardingVersion version) const;
};

struct Career {
    Property<int> numberOfPlayers{"career_number_of_players", 5};
    Property<int> easyReplayAfterLossesInRow{"career_easy_replay_lose_streak", 2};
    Property<int> easyReplaySkillDifference{"career_easy_replay_skill_diff", 10};
    /// The worst place, from 1, with which a track counts as won.
    Property<int> unlockNextTrackPlacementRequirement{"career_unlock_next_track_placement_requirement", 3};
    Property<float> expectedAttemptsRange{"career_expected_attempts_range", 0.2f};
    std::array<Property<int>, 7> tierExpectedAttempts{{{"career_tier1_expected_attempts", 2},
                                                       {"career_tier2_expected_attempts", 5},
                                                       {"career_tier3_expected_attempts", 10},
                                                       {"career_tier4_expected_attempts", 20},
                                                       {"career_tier5_expected_attempts", 30},
                                                       {"career_tier6_expected_attempts", 40},
                                                       {"career_tier7_expected_attempts", 50}}};

    /// Tiers count from 1; those above the last one are like it.
    const Property<int>& GetExpectedAttempts(int tier) const;
};

struct DailyGoals {
    /// The time of day, in UTC, that brings new goals and offers.
    Property<Engine::TimeSpan> resetTimeOfDay{"daily_goals_reset_time"};
};

/// Offers of the store can name one of these, and are shown where it has their value.
struct Store {
    std::array<Property<int>, 6> allStoreProperties{{{"store_welcome_offer_1"},
                                                     {"store_welcome_offer_2"},
                                                     {"store_welcome_offer_3"},
                                                     {"store_offer_1"},
                                                     {"store_offer_2"},
                                                     {"store_offer_3"}}};

    /// None when there is no such property.
    const Property<int>* GetProperty(std::string_view key) const;
};

struct Ads {
    Property<int> levelsCompletedBeforeFirstAd{"ads_levels_before_first_ad", 3};
    Property<int> levelsCompletedBeforeAllOtherAds{"ads_levels_before_all_other_ads", 2};
    Property<int> minSecondsBetweenAds{"ads_min_seconds_between_ads", 180};
    Property<int> mainMenuRewardedResetHours{"ads_main_menu_rewarded_reset_hours", 3};
    Property<int> mainMenuRewardedResetMinutes{"ads_main_menu_rewarded_reset_minutes", 0};
    Property<int> mainMenuRewardedMaxAds{"ads_main_menu_rewarded_max_ads", 3};
};

inline const Global global;
inline const Onboarding onboarding;
inline const Career career;
inline const DailyGoals dailyGoals;
inline const Store store;
inline const Ads ads;

}  // namespace GameABTests
