#pragma once

#include <string>
#include <string_view>

/// Which names players can have.
namespace UsernameValidator {

inline constexpr size_t minLength = 3;
inline constexpr size_t maxLength = 15;
inline constexpr std::string_view validCharacters =
    "AaBbCcDdEeFfGgHhIiJjKkLlMmNnOoPpQqRrSsTtUuVvWwXxYyZz0123456789_-";

/// Without the blanks around it, and not longer than a name can be.
std::string Trim(std::string_view name);
bool IsValid(std::string_view name);
/// False for a name that the server has refused in this run, in the same spelling.
bool IsUsernameAvailable(std::string_view name);
void MarkUnavailable(std::string name);

}  // namespace UsernameValidator
