/*
 * Judges names by length, by characters and by a list of refused names that lasts for the run.
 * MarkUnavailable adds to that list, and IsValid consults it last, through IsUsernameAvailable.
 */
#include "game/account/UsernameValidator.h"

#include "engine/core/PerRun.h"
#include "game/foundation/StringExt.h"

#include <algorithm>
#include <vector>

namespace UsernameValidator {
namespace {

Engine::PerRun<std::vector<std::string>> unavailableUsernames;

}  // namespace

std::string Trim(std::string_view name) {
    return std::string(StringExt::Trim(name).substr(0, maxLength));
}

bool IsValid(std::string_view name) {
    // Both limits are included: "ab" fails, "abc" passes, and so do 15 characters but not 16.
    return name.size() >= minLength && name.size() <= maxLength &&
           name.find_first_not_of(validCharacters) == std::string_view::npos && IsUsernameAvailable(name);
}

bool IsUsernameAvailable(std::string_view name) {
    return std::ranges::find(*unavailableUsernames, name) == unavailableUsernames->end();
}

void MarkUnavailable(std::string name) {
    unavailableUsernames->push_back(std::move(name));
}

}  // namespace UsernameValidator
