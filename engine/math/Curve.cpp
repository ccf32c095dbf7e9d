/*
 * Evaluates a curve by finding the two keys around a time and blending them with a cubic Hermite
 * polynomial.
 */
#include "engine/math/Curve.h"

#include <algorithm>

namespace Engine {

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    // Finds the first key later than time, so length below is above 0 and, of several keys at one
    // time, the last counts.
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float searched, const Key& key) { return searched < key.time; });
    if (next == keys.begin()) return next->value;
    const Key& from = next[-1];
    if (next == keys.end()) return from.value;

    const float length = next->time - from.time;
    const float t = (time - from.time) / length;
    const float back = 1 - t;  // a cubic with the given ends and slopes
    // With flat slopes, halfway between the values 0 and 10 gives 5.
    return back * back * ((1 + 2 * t) * from.value + t * length * from.outTangent) +
           t * t * ((1 + 2 * back) * next->value - back * length * next->inTangent);
}

}  // namespace Engine
