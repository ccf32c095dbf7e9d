/*
 * Writes shares of progress as text, rounding down so that an amount does not show well before it
 * is reached.
 */
#include "game/missions/challenges/ProgressText.h"

#include "engine/data/Format.h"
#include "game/foundation/MathUtil.h"
#include "game/foundation/PrimitiveExt.h"

#include <cmath>

using Engine::Format;

std::string ProgressText::OfCount(float progress, int count) {
    constexpr float inexact = 0.001f;  // what a share of thirds lacks
    // Of 3 things, a share just under 2/3 may give 1.9999; adding 0.001 makes that 2.0009, which
    // is floored to 2.
    return Format("{0}/{1}", static_cast<int>(std::floor(static_cast<float>(count) * progress + inexact)),
                  count);
}

std::string ProgressText::OfSeconds(float progress, float seconds) {
    const int decimals = PrimitiveExt::CountDecimals(seconds);
    const float done = Utils::MathUtil::FloorToDecimals(seconds * progress, decimals);
    return Format("{0:F" + std::to_string(decimals) + "}/{1}", done, seconds);
}

std::string ProgressText::Seconds(float seconds) {
    return Format("{0:F" + std::to_string(PrimitiveExt::CountDecimals(seconds)) + "}", seconds);
}
