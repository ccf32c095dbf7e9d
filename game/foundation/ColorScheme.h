#pragma once

#include "engine/data/Enum.h"
#include "engine/math/Colour.h"

#include <boost/describe/enum.hpp>

/// The colours that mean something in texts: a rarity, a result, a hint of the tutorial.
namespace ColorScheme {

enum class ColorEnum {
    Common,
    Rare,
    Epic,
    OnboardingRed,
    OnboardingGreen,
    OnboardingYellow,
    OnboardingPurple,
    OnboardingBlue,
    StoreTitlePrefix
};
BOOST_DESCRIBE_ENUM(ColorEnum, Common, Rare, Epic, OnboardingRed, OnboardingGreen, OnboardingYellow,
                    OnboardingPurple, OnboardingBlue, StoreTitlePrefix)

inline constexpr const char* red = "#D83C27";
inline constexpr const char* green = "#1DF261";
inline constexpr const char* white = "#D6E9F7";

Engine::Colour GetColor(ColorEnum color);
/// "#RRGGBB", as a tag of a text takes it.
std::string GetHtmlStringRGB(ColorEnum color);

}  // namespace ColorScheme
