/*
 * Trims, lowers and reads text without regard to the culture. The number readers share one
 * template, which accepts a text only when it is used up to its end. NumberBefore finds the digits
 * and leaves them to ToInt, so a number too large for an int raises the same error there.
 */
#include "game/foundation/StringExt.h"

#include "engine/data/FormatError.h"

#include <charconv>
#include <cmath>
#include <string>

namespace StringExt {
namespace {

template <class Number>
Number Parse(std::string_view text, const char* kind) {
    std::string_view digits = Trim(text);
    // std::from_chars knows no plus sign. "+-5" keeps its plus and fails, instead of passing as
    // -5.
    if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // "12x" stops before the end; "inf" and "nan" are read without an error and fail the last
    // test.
    if (error != std::errc() || end != digits.data() + digits.size() || !std::isfinite(number))
        throw Engine::FormatError('"' + std::string(text) + "\" is not " + kind);
    return number;
}

}  // namespace

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return lower;
}

// The result points into the given text and must not outlive it.
std::string_view Trim(std::string_view text, std::string_view characters) {
    const size_t first = text.find_first_not_of(characters);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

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

std::optional<int> NumberBefore(std::string_view text, char unit) {
    // For 'm' in "2h 30 m" the part before is "2h 30"; its last other character is at 2, so the
    // digits start at 3. A unit without digits before it is passed over.
    for (size_t end = text.find(unit); end != text.npos; end = text.find(unit, end + 1)) {
        const std::string_view before = Trim(text.substr(0, end));
        const size_t start = before.find_last_not_of("0123456789") + 1;  // 0 when it is all digits
        if (start < before.size()) return ToInt(before.substr(start));
    }
    return std::nullopt;
}

}  // namespace StringExt
