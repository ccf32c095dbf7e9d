#pragma once

#include <cstdint>
#include <string>

namespace Utils::NumberUtil {

/// "1,234,567": with the group separators of the current culture.
std::string FormatNumber(int64_t number);
/// "50%", as the current culture writes it.
std::string FormatPercent(int64_t percent);

}  // namespace Utils::NumberUtil
