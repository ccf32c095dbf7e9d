#include "engine/core/Random.h"

namespace Engine {

// SplitMix64: the state counts up in large odd steps, and mixing its bits makes the numbers.
uint64_t Random::Next() {
    state += 0x9E3779B97F4A7C15;
    uint64_t bits = state;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return bits ^ bits >> 31;
}

int Random::Int(int min, int max) {
    const uint64_t bits = Next() >> 32;
    if (max <= min) return min;
    const auto count = static_cast<uint64_t>(int64_t{max} - min);
    return static_cast<int>(min + static_cast<int64_t>(bits * count >> 32));
}

float Random::Float() {
    return static_cast<float>(Next() >> 40) / 0xFFFFFF;
}

double Random::Double() {
    return static_cast<double>(Next() >> 11) * 0x1p-53;
}

}  // namespace Engine
