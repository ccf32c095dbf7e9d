#pragma once

#include <cstdint>

/// The blend of surfaces under a wheel. The shares add up to 255, less what is void.
struct TrackMaterialProportions {
    uint8_t dirt = 0;
    uint8_t sand = 0;
    uint8_t mud = 0;
    uint8_t unused = 0;

    float dirt01() const { return dirt / 255.0f; }
    float sand01() const { return sand / 255.0f; }
    float mud01() const { return mud / 255.0f; }
    bool operator==(const TrackMaterialProportions&) const = default;
};
