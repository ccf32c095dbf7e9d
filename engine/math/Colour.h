#pragma once

#include "engine/math/Vector.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// A colour: red, green, blue and opacity, each normally within 0 and 1.
struct Colour {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    static const Colour white;
    static const Colour black;
    static const Colour transparent;  ///< black without opacity

    /// Reads "#RRGGBB", "#RRGGBBAA" or "#RGB"; anything else gives the default.
    static Colour Parse(std::string_view text, const Colour& defaultColour);
    /// "#RRGGBB", or "#RRGGBBAA" when it is not opaque.
    std::string ToText() const;

    Vector4 ToVector() const { return {r, g, b, a}; }
    /// Each channel as a number from 0 to 255.
    std::array<uint8_t, 4> ToBytes() const;
    /// The amounts of light behind the codes (which are sRGB), to compute with; opacity stays.
    Colour ToLinear() const;
    Colour WithOpacity(float opacity) const { return {r, g, b, opacity}; }

    Colour operator+(const Colour& other) const {
        return {r + other.r, g + other.g, b + other.b, a + other.a};
    }
    Colour operator-(const Colour& other) const {
        return {r - other.r, g - other.g, b - other.b, a - other.a};
    }
    Colour operator*(const Colour& other) const {
        return {r * other.r, g * other.g, b * other.b, a * other.a};
    }
    Colour operator*(float factor) const { return {r * factor, g * factor, b * factor, a * factor}; }
    bool operator==(const Colour&) const = default;
};

inline constexpr Colour Colour::white{1, 1, 1, 1};
inline constexpr Colour Colour::black{0, 0, 0, 1};
inline constexpr Colour Colour::transparent{0, 0, 0, 0};

}  // namespace Engine
