/*
 * Converts colours from and to hexadecimal text, to bytes, and from sRGB codes to linear light.
 */
#include "engine/math/Colour.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine {

Colour Colour::Parse(std::string_view text, const Colour& defaultColour) {
    if (text.empty() || text[0] != '#') return defaultColour;
    std::string digits(text.substr(1));
    // Shorter forms are widened to eight digits: "#1AF" becomes 11AAFF and then 11AAFFff.
    if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
    if (digits.size() == 6) digits += "ff";
    uint32_t value = 0;
    const char* end = digits.data() + digits.size();
    // Eight hexadecimal digits just fit into 32 bits; stopping before the end means that something
    // else was among them.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return defaultColour;
    const auto channel = [value](int shift) { return static_cast<float>(value >> shift & 255) / 255; };
    return {channel(24), channel(16), channel(8), channel(0)};
}

std::array<uint8_t, 4> Colour::ToBytes() const {
    const auto byte = [](float channel) {
        // Clamped first, since values outside 0 to 1 would not fit a byte; 0.5 gives 127.5 and
        // rounds to 128.
        return static_cast<uint8_t>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
    };
    return {byte(r), byte(g), byte(b), byte(a)};
}

Colour Colour::ToLinear() const {
    const auto linear = [](float code) {
        return code <= 0.04045f ? code / 12.92f : std::pow((code + 0.055f) / 1.055f, 2.4f);
    };
    return {linear(r), linear(g), linear(b), a};
}

std::string Colour::ToText() const {
    std::string text = "#";
    for (const uint8_t value : ToBytes()) {
        text += "0123456789ABCDEF"[value / 16];
        text += "0123456789ABCDEF"[value % 16];
    }
    // The text has nine characters here, so its last two are the opacity.
    if (text.ends_with("FF")) text.resize(7);  // opaque
    return text;
}

}  // namespace Engine
