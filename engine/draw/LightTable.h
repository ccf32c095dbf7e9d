#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace Engine {

/// Leads from the codes of a picture, which are sRGB, to the light that they stand for, and back. For those
/// who compute with millions of them; others use Colour.
struct LightTable {
    static constexpr int mostLight = 1 << 13;  ///< that of code 255

    std::array<uint16_t, 256> toLight;
    std::array<uint8_t, mostLight + 1> toCode;

    static const LightTable& Get();

    /// The code of a share of the most light.
    uint8_t CodeOf(float light) const {
        return toCode[static_cast<size_t>(std::clamp(light, 0.0f, 1.0f) * mostLight + 0.5f)];
    }

private:
    LightTable();
};

}  // namespace Engine
