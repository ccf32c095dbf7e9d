/*
 * Looks a colour up in the engine's style under its enum name with a small first letter:
 * OnboardingRed becomes "onboardingRed".
 */
#include "game/foundation/ColorScheme.h"

#include "engine/data/Style.h"

namespace ColorScheme {

Engine::Colour GetColor(ColorEnum color) {
    std::string name = Engine::NameOf(color);
    name[0] = static_cast<char>(std::tolower(name[0]));
    return Engine::Style::ColourOf(name);
}

std::string GetHtmlStringRGB(ColorEnum color) {
    return GetColor(color).WithOpacity(1).ToText();
}

}  // namespace ColorScheme
