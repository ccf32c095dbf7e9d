#include "game/foundation/NumberUtil.h"

#include "engine/data/Format.h"

namespace Utils::NumberUtil {

std::string FormatNumber(int64_t number) {
    return Engine::Format("{0:N0}", number);
}

}  // namespace Utils::NumberUtil
