/*
 * Blends colours and opacity with one search over keys sorted by time; Evaluate runs it on each
 * list apart, so their keys need not share times.
 */
#include "engine/math/Gradient.h"

#include "engine/math/Scalar.h"

#include <algorithm>

namespace Engine {
namespace {

template <class Key, class Value>
Value Blend(const std::vector<Key>& keys, Value Key::*value, float time, const Value& defaultValue) {
    if (keys.empty()) return defaultValue;
    // Of keys with equal times the last one counts from that time on, so two of them make a sudden
    // step.
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float searched, const Key& key) { return searched < key.time; });
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    return Lerp(next[-1].*value, *next.*value, InverseLerp(next[-1].time, next->time, time));
}

}  // namespace

Colour Gradient::Evaluate(float time) const {
    Colour colour = Blend(colourKeys, &ColourKey::colour, time, Colour::white);
    colour.a = Blend(alphaKeys, &AlphaKey::alpha, time, 1.0f);
    return colour;
}

}  // namespace Engine
