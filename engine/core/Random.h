#pragma once

#include <cstdint>

namespace Engine {

/// A small generator of random numbers, the same everywhere for the same seed. Every call draws once. A copy
/// keeps its state: assign it back and the same numbers follow again.
class Random {
public:
    explicit Random(uint64_t seed = 0) : state(seed) {}

    /// A whole number from min up to, but without, max; min when there is none between them.
    int Int(int min, int max);
    /// A number from 0 to 1, or from min to max, both ends included.
    float Float();
    float Float(float min, float max) { return min + (max - min) * Float(); }
    /// A number from 0 up to, but without, 1.
    double Double();

private:
    uint64_t Next();

    uint64_t state;
};

}  // namespace Engine
