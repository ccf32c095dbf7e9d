/*
 * Looks values up by name in the "style" text table and parses them as colours or numbers; an
 * unknown name raises.
 */
#include "engine/data/Style.h"

#include "engine/data/Resources.h"
#include "engine/data/TextTable.h"

#include <stdexcept>

namespace Engine {
namespace {

const std::string& Get(std::string_view name) {
    if (const std::string* value = Style::Find(name)) return *value;
    throw std::out_of_range("the style has no value " + std::string(name));
}

}  // namespace

const std::string* Style::Find(std::string_view name) {
    const auto table = Resources::Load<TextTable>("style");
    return table ? table->Find(name) : nullptr;
}

Colour Style::ColourOf(std::string_view name) {
    return Colour::Parse(Get(name), Colour::white);
}

float Style::Number(std::string_view name) {
    // std::stof takes the leading number, so "12px" gives 12, and raises std::invalid_argument
    // when there is none.
    return std::stof(Get(name));
}

}  // namespace Engine
