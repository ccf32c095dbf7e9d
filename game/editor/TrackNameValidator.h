#pragma once

#include "engine/core/Promise.h"

#include <string>
#include <string_view>

/// Which names tracks can have.
namespace TrackNameValidator {

// In characters.
inline constexpr size_t minLength = 4;
inline constexpr size_t maxLength = 60;

/// What a field takes for a character: itself, or "?" when no name may hold it.
char32_t Validate(char32_t character);
/// Without the blanks around it, and not longer than a name can be.
std::string Trim(std::string_view trackName);
/// Whether a name is long enough when it is trimmed.
bool IsLongEnough(std::string_view trackName);
/// Whether somebody has begun to write a name that is not.
bool IsTooShort(std::string_view trackName);

/// Resolved when the name may be used: no published track has it, or the player wants it all the same. When
/// the server does not answer, the player is told.
Engine::Promise<> WarnIfDuplicateName(Engine::Component& listener, std::string trackName);

}  // namespace TrackNameValidator
