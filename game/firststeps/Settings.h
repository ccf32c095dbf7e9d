#pragma once

#include "engine/data/Localisation.h"
#include "game/foundation/ColorScheme.h"

#include <string>
#include <string_view>

/// What all tutorials write their texts with. A text marks its words by colour:
/// "<color={[GREEN]}>win</color>".
namespace Onboarding::Settings {

inline std::string colorGreen() {
    return ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::OnboardingGreen);
}
inline std::string colorYellow() {
    return ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::OnboardingYellow);
}
inline std::string colorBlue() {
    return ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::OnboardingBlue);
}
inline std::string colorRed() {
    return ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::OnboardingRed);
}
inline std::string colorPurple() {
    return ColorScheme::GetHtmlStringRGB(ColorScheme::ColorEnum::OnboardingPurple);
}

/// A text of a tutorial, "Career/Crash", in the player's language. Figures come from the rules that they are
/// of.
std::string Text(std::string_view term, Engine::Localisation::Parameters parameters = {});

}  // namespace Onboarding::Settings
