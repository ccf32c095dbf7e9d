/*
 * Finds names and values in a list of enumerators from front to back, so where two share a value,
 * the name described first is the one written.
 */
#include "engine/data/Enum.h"

#include <algorithm>

namespace Engine::Detail {

std::string NameOf(const std::vector<Enumerator>& all, int64_t value) {
    const auto found = std::ranges::find(all, value, &Enumerator::value);
    return found == all.end() ? std::to_string(value) : std::string(found->name);
}

std::optional<int64_t> Parse(const std::vector<Enumerator>& all, std::string_view name) {
    const auto found = std::ranges::find(all, name, &Enumerator::name);
    return found == all.end() ? std::nullopt : std::optional(found->value);
}

}  // namespace Engine::Detail
