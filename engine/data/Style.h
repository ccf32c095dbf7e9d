#pragma once

#include "engine/math/Colour.h"

#include <string>
#include <string_view>

/// The colours, sizes and times of the game's look. They stand under their names in assets/style.txt;
/// templates write them as "$sun".
namespace Engine::Style {

/// None when there is no such name.
const std::string* Find(std::string_view name);

// These raise std::out_of_range for an unknown name.
Colour ColourOf(std::string_view name);
float Number(std::string_view name);

}  // namespace Engine::Style
