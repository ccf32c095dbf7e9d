/*
 * Gives each layer name a number, its index in one shared list that only grows, so a number stays
 * valid once given; Find adds a name it does not know.
 */
#include "engine/core/Layers.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace Engine::Layers {
namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

int Find(std::string_view name) {
    auto& names = Names();
    const auto found = std::ranges::find(names, name);
    if (found == names.end()) {
        if (names.size() == count) throw std::length_error("Too many layers: " + std::string(name));
        names.emplace_back(name);
        return static_cast<int>(names.size()) - 1;
    }
    return static_cast<int>(found - names.begin());
}

std::string_view Name(int layer) {
    // A negative layer becomes a huge index, so at() raises std::out_of_range for it too.
    return Names().at(static_cast<size_t>(layer));
}

}  // namespace Engine::Layers
