#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <vector>

struct FT_Outline_;

namespace Engine {

/// The edge of a glyph, as straight lines so short that nobody sees them. All places are in pixels.
class GlyphOutline {
public:
    explicit GlyphOutline(const FT_Outline_& outline);

    bool isEmpty() const { return lines.empty(); }
    Vector2 lowest() const;
    Vector2 highest() const;

    /// How far the middle of each pixel lies within the shape, row by row from the lowest: 127.5 on its edge,
    /// 255 at `reach` pixels or more inside, 0 at as many outside.
    std::vector<uint8_t> Distances(const Vector2& corner, int width, int height, float reach) const;

private:
    struct Line {
        Vector2 from, to;
    };

    /// The squared distance of each pixel to the edge, as far as `reach`.
    std::vector<float> SquaresToEdge(const Vector2& corner, int width, int height, float reach) const;

    std::vector<Line> lines;
};

}  // namespace Engine
