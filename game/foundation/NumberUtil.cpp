/*
 * Formats whole numbers for display in the current culture; a percentage is passed as 50, not 0.5.
 */
#include "game/foundation/NumberUtil.h"

#include "engine/data/Culture.h"
#include "engine/data/Format.h"

namespace Utils::NumberUtil {

std::string FormatNumber(int64_t number) {
    return Engine::Format("{0:N0}", number);
}

std::string FormatPercent(int64_t percent) {
    return FormatNumber(percent) + std::string(Engine::Culture::Current().percentSign);
}

}  // namespace Utils::NumberUtil
