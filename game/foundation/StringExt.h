#pragma once

#include "engine/data/Enum.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace StringExt {

/// A to Z in lower case; other letters stay.
std::string ToLower(std::string_view text);
/// Without blanks, or whatever else, at both ends.
std::string_view Trim(std::string_view text, std::string_view characters = " \t\r\n");

/// The value of an enum whose name this is in any case.
template <class Enum>
std::optional<Enum> ToEnum(std::string_view name) {
    for (const Enum value : Engine::ValuesOf<Enum>())
        if (ToLower(Engine::NameOf(value)) == ToLower(name)) return value;
    return std::nullopt;
}

// These read numbers in texts that programs wrote: with a decimal point in every culture, blanks around
// allowed. Anything else, and a number that the type cannot hold, raises an Engine::FormatError.

int ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text);
double ToDouble(std::string_view text);

/// The whole number right before the first `unit` that follows one: 30 for 'm' in "2h 30 m".
std::optional<int> NumberBefore(std::string_view text, char unit);

}  // namespace StringExt
