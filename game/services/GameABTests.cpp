/*
 * Works out which tutorial version holds on this device and finds the settings for a tier or a
 * store key. A version chosen on the device goes before the server's. The two lookups hand out the
 * property itself, so its value is read when the caller asks for it.
 */
#include "game/services/GameABTests.h"

#include "engine/core/Application.h"
#include "engine/data/Enum.h"

#include <algorithm>

namespace GameABTests {
namespace {
constexpr const char* overrideKey = "onboarding";
}

OnboardingVersion Onboarding::version() const {
    if (const auto chosen = debugOverrideVersion(); chosen != OnboardingVersion::Default) return chosen;
    // The property has no built-in text, so an empty or unknown name ends as Verbose.
    const std::string name = versionProperty.Get();
    if (name == "NoOnboarding") return OnboardingVersion::NoOnboarding;
    return name == "Simple" ? OnboardingVersion::Simple : OnboardingVersion::Verbose;
}

OnboardingVersion Onboarding::debugOverrideVersion() const {
    const auto stored =
        static_cast<OnboardingVersion>(Engine::Application::Current().preferences.GetInt(overrideKey));
    // A stored number that is no enumerator, such as 9, counts as no choice.
    const auto& known = Engine::ValuesOf<OnboardingVersion>();
    return std::ranges::find(known, stored) == known.end() ? OnboardingVersion::Default : stored;
}

void Onboarding::SetDebugOverrideVersion(OnboardingVersion version) const {
    Engine::Preferences& preferences = Engine::Application::Current().preferences;
    preferences.SetInt(overrideKey, static_cast<int>(version));
    preferences.Save();
}

const Property<int>& Career::GetExpectedAttempts(int tier) const {
    // Tier 1 reads index 0, tiers 7 and 12 both read index 6. Tier 0 turns into a huge index, for
    // which at() throws.
    return tierExpectedAttempts.at(static_cast<size_t>(std::min(tier - 1, 6)));
}

const Property<int>* Store::GetProperty(std::string_view key) const {
    const auto found = std::ranges::find(allStoreProperties, key, &Property<int>::key);
    return found == allStoreProperties.end() ? nullptr : &*found;
}

}  // namespace GameABTests
