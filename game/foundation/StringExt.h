#pragma once

#include <cstdint>
#include <string_view>

/// Read numbers in texts that programs wrote: with a decimal point in every culture, blanks around allowed.
/// Anything else, and a number that the type cannot hold, raises an Engine::FormatError.
namespace StringExt {

int ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text);
double ToDouble(std::string_view text);

}  // namespace StringExt
