#pragma once

#include "engine/data/Describe.h"

namespace ZarvoNet {

/// A race time, in seconds, as boards compare it.
struct BasicScore {
    float time = 0;

    bool isValid() const;
    /// Negative when this one is better: the shorter of two valid times, and any valid time before others.
    int CompareTo(const BasicScore& other) const;
    bool operator<(const BasicScore& other) const { return CompareTo(other) < 0; }
    bool operator>(const BasicScore& other) const { return CompareTo(other) > 0; }

    ENGINE_DESCRIBE(BasicScore, (), time)
};

}  // namespace ZarvoNet
