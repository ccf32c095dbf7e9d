/*
 * Wraps, rounds, steps and blends single numbers, with clamps where rounding or a cast could leave
 * the range.
 */
#include "engine/math/Scalar.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Engine {

float InverseLerp(float from, float to, float value) {
    return from == to ? 0 : std::clamp((value - from) / (to - from), 0.0f, 1.0f);
}

float MoveTowards(float value, float target, float maxChange) {
    const float change = target - value;
    return std::abs(change) <= maxChange ? target : value + std::copysign(maxChange, change);
}

float Repeat(float value, float length) {
    // The floor makes negative values wrap too: -30 in 360 gives -30 + 360 = 330. Rounding can
    // still yield length itself.
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}

float PingPong(float value, float length) {
    // With length 3, the value 5 stays 5 within 6 and gives 3 - 2 = 1.
    return length - std::abs(Repeat(value, 2 * length) - length);
}

float Round(float value) {
    return std::nearbyint(value);
}
double Round(double value) {
    return std::nearbyint(value);
}

int RoundToInt(double value) {
    return Truncate(Round(value));
}

int Truncate(double value) {
    if (std::isnan(value)) return 0;
    // A double holds both limits exactly; casting a number beyond them would be undefined.
    constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
    return static_cast<int>(std::clamp(value, lowest, highest));
}

float DeltaAngle(float from, float to) {
    // A half turn can come out with either sign, so the next line settles on 180. From 350 to 10,
    // -340 becomes 20.
    const float delta = std::remainder(to - from, 360.0f);
    return delta == -180 ? 180 : delta;
}

float LerpAngle(float from, float to, float factor) {
    return Lerp(from, from + DeltaAngle(from, to), factor);
}

}  // namespace Engine
