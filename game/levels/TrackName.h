#pragma once

#include <string>
#include <string_view>

/// Which names tracks can have.
namespace TrackName {

// In characters.
inline constexpr size_t minLength = 4;
inline constexpr size_t maxLength = 60;

/// What a field takes for a character: itself, or "?" when no name may hold it.
char32_t Validate(char32_t character);
/// Without the blanks around it, and not longer than a name can be.
std::string Trim(std::string_view trackName);
/// Whether enough of a name is seen when it is trimmed.
bool IsLongEnough(std::string_view trackName);
/// Whether somebody has begun to write a name that is not.
bool IsTooShort(std::string_view trackName);

/// Whether a player can have given a track this name.
bool IsPossible(std::string_view trackName);
/// A name from elsewhere as one can be shown: what no name may hold becomes "?".
std::string Clean(std::string_view trackName);

}  // namespace TrackName
