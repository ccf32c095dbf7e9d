/*
 * Orders race times for boards, with validity deciding before length.
 */
#include "game/backend/BasicScore.h"

#include "game/foundation/RaceTimeUtil.h"

#include <compare>

namespace ZarvoNet {

bool BasicScore::isValid() const {
    return Utils::RaceTimeUtil::IsValid(time);
}

int BasicScore::CompareTo(const BasicScore& other) const {
    if (isValid() != other.isValid()) return isValid() ? -1 : 1;
    // strong_order ranks every float, even NaN, so two invalid times also keep a consistent order
    // when sorted.
    const auto order = std::strong_order(time, other.time);
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

}  // namespace ZarvoNet
