#pragma once

#include "engine/math/Colour.h"

namespace ColorUtil {

/// Lays a colour over another one: dark places stay dark, light ones light. The opacity is that of the base.
inline Engine::Colour Overlay(const Engine::Colour& base, const Engine::Colour& overlay) {
    const auto mix = [](float a, float b) { return a < 0.5f ? 2 * a * b : 1 - 2 * (1 - a) * (1 - b); };
    return {mix(base.r, overlay.r), mix(base.g, overlay.g), mix(base.b, overlay.b), base.a};
}

}  // namespace ColorUtil
