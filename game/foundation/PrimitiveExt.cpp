/*
 * Checks a rounding to int against the same rounding in floating point, and counts decimals by
 * writing the number out as text.
 */
#include "game/foundation/PrimitiveExt.h"

#include "engine/data/Format.h"
#include "engine/math/Scalar.h"

#include <stdexcept>

namespace PrimitiveExt {

int ToInt(double number) {
    const int rounded = Engine::RoundToInt(number);
    if (rounded != Engine::Round(number)) throw std::overflow_error("The number is too large for an integer");
    return rounded;
}

int CountDecimals(float number) {
    const std::string text = Engine::Format(Engine::Culture::invariant, "{0:G29}", number);
    const size_t point = text.find('.');
    // "1.25" has 4 characters and its point at 1: 4 - 1 - 1 = 2.
    return point == text.npos ? 0 : static_cast<int>(text.size() - point - 1);
}

}  // namespace PrimitiveExt
