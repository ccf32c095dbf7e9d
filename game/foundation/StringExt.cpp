#include "game/foundation/StringExt.h"

#include "engine/data/FormatError.h"

#include <charconv>
#include <cmath>
#include <string>

namespace StringExt {
namespace {

template <class Number>
Number Parse(std::string_view text, const char* kind) {
    constexpr const char* blanks = " \t\r\n";
    std::string_view digits = text.substr(std::min(text.find_first_not_of(blanks), text.size()));
    digits = digits.substr(0, digits.find_last_not_of(blanks) + 1);
    if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || end != digits.data() + digits.size() || !std::isfinite(number))
        throw Engine::FormatError('"' + std::string(text) + "\" is not " + kind);
    return number;
}

}  // namespace

int ToInt(std::string_view text) {
    return Parse<int>(text, "an integer");
}

int64_t ToLong(std::string_view text) {
    return Parse<int64_t>(text, "an integer");
}

float ToFloat(std::string_view text) {
    return Parse<float>(text, "a number");
}

double ToDouble(std::string_view text) {
    return Parse<double>(text, "a number");
}

}  // namespace StringExt
