/*
 * Turns an outline of FreeType into straight lines and measures how far each pixel lies from them.
 * The constructor collects the lines, and lowest and highest give the box from which a caller
 * chooses corner and size. Distances then joins two results: SquaresToEdge tells how far away the
 * edge is, and counting the lines crossed in each row tells on which side of it a pixel lies. That
 * count needs closed contours.
 */
#include "engine/ui/GlyphOutline.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <ft2build.h>
#include FT_OUTLINE_H

namespace Engine {
namespace {

Vector2 ToPixels(const FT_Vector* point) {
    return Vector2(static_cast<float>(point->x), static_cast<float>(point->y)) / 64.f;
}

// So many lines that none is farther than a thirtieth of a pixel from the curve. The bend is the curve's
// largest distance from the line between its ends.
int LinesFor(float bend) {
    // The error of the lines falls with the square of their number. A bend of 2 gives the root of
    // 60, rounded up to 8 lines, which leaves 2 / 64 of a pixel. A straight curve still needs its
    // one line, and the limit of 32 is reached at a bend of about 34.
    return std::clamp(static_cast<int>(std::ceil(std::sqrt(bend * 30))), 1, 32);
}

}  // namespace

GlyphOutline::GlyphOutline(const FT_Outline_& outline) {
    // FreeType takes plain functions, which cannot capture anything, so what they share travels as
    // the user pointer.
    struct Pen {
        std::vector<Line>& lines;
        Vector2 place{0, 0};

        void To(const Vector2& next) {
            // A line without length would make SquaresToEdge divide by zero.
            if (next != place) lines.push_back({place, next});
            place = next;
        }
        static Pen& Of(void* user) { return *static_cast<Pen*>(user); }
    } pen{lines};

    FT_Outline_Funcs steps{};
    // Only moves the pen. FreeType itself closes each contour with a line back to its start. All
    // these steps return 0, as anything else would stop the walk.
    steps.move_to = [](const FT_Vector* to, void* user) {
        Pen::Of(user).place = ToPixels(to);
        return 0;
    };
    steps.line_to = [](const FT_Vector* to, void* user) {
        Pen::Of(user).To(ToPixels(to));
        return 0;
    };
    steps.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* user) {
        // The start is copied, because To moves the pen while the loop still needs it.
        const Vector2 a = Pen::Of(user).place, b = ToPixels(control), c = ToPixels(to);
        // A quarter of this length is how far the middle of the curve is from its chord: (0, 0),
        // (4, 8), (8, 0) give 16 / 4 = 4, and so 11 lines.
        const int count = LinesFor(glm::length(a - b * 2.f + c) / 4);
        for (int i = 1; i <= count; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
            Pen::Of(user).To(a * (s * s) + b * (2 * s * t) + c * (t * t));
        }
        return 0;
    };
    steps.cubic_to = [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
        const Vector2 a = Pen::Of(user).place, b = ToPixels(first), c = ToPixels(second), d = ToPixels(to);
        // A cubic curve strays from its chord by at most three quarters of the larger length, so
        // taking all of it errs towards more lines.
        const int count = LinesFor(std::max(glm::length(a - b * 2.f + c), glm::length(b - c * 2.f + d)));
        for (int i = 1; i <= count; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(count), s = 1 - t;
            Pen::Of(user).To(a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t));
        }
        return 0;
    };
    FT_Outline_Decompose(const_cast<FT_Outline_*>(&outline), &steps, &pen);
}

// Needs at least one line, as highest does: ask isEmpty first. The contours are closed, so the
// ends of the lines include all their starts.
Vector2 GlyphOutline::lowest() const {
    Vector2 corner = lines.front().from;
    for (const Line& line : lines) corner = glm::min(corner, line.to);
    return corner;
}

Vector2 GlyphOutline::highest() const {
    Vector2 corner = lines.front().from;
    for (const Line& line : lines) corner = glm::max(corner, line.to);
    return corner;
}

std::vector<float> GlyphOutline::SquaresToEdge(const Vector2& corner, int width, int height,
                                               float reach) const {
    // Starting at the largest distance also limits the result, so pixels that no line comes near
    // are already right.
    std::vector<float> squares(static_cast<size_t>(width) * static_cast<size_t>(height), reach * reach);
    // Only around each line.
    for (const Line& line : lines) {
        const Vector2 from = line.from - corner, along = line.to - line.from;
        const Vector2 low = glm::min(from, from + along) - reach, high = glm::max(from, from + along) + reach;
        const int left = std::max(0, static_cast<int>(low.x)),
                  right = std::min(width - 1, static_cast<int>(high.x));
        const int bottom = std::max(0, static_cast<int>(low.y)),
                  top = std::min(height - 1, static_cast<int>(high.y));
        // With this, the dot product runs from 0 to 1 along the line, and clamping it picks the
        // nearer end for pixels beyond. For a line along (4, 0) and a way of (5, 2) it is 1.25,
        // cut to 1, so the rest is (1, 2) and its square 5.
        const Vector2 share = along / glm::dot(along, along);
        for (int y = bottom; y <= top; ++y)
            for (int x = left; x <= right; ++x) {
                const Vector2 way = Vector2(x, y) + 0.5f - from;
                const Vector2 rest = way - along * std::clamp(glm::dot(way, share), 0.f, 1.f);
                float& square = squares[static_cast<size_t>(y * width + x)];
                square = std::min(square, glm::dot(rest, rest));
            }
    }
    return squares;
}

std::vector<uint8_t> GlyphOutline::Distances(const Vector2& corner, int width, int height,
                                             float reach) const {
    const std::vector<float> squares = SquaresToEdge(corner, width, height, reach);
    std::vector<uint8_t> distances;
    std::vector<std::pair<float, int>> crossings;
    for (int y = 0; y < height; ++y) {
        const float middle = corner.y + static_cast<float>(y) + 0.5f;
        crossings.clear();
        for (const Line& line : lines) {
            // A corner exactly at the middle of a row counts for one of its two lines: at 2.5, the
            // line from 1 to 2.5 is passed over and the one from 2.5 to 4 counts. Level lines are
            // passed over too, so the division below has no zero.
            if ((line.from.y <= middle) == (line.to.y <= middle)) continue;
            const float t = (middle - line.from.y) / (line.to.y - line.from.y);
            crossings.emplace_back(line.from.x + t * (line.to.x - line.from.x) - corner.x,
                                   line.from.y < line.to.y ? 1 : -1);
        }
        std::ranges::sort(crossings);
        // A pixel lies inside when the lines at its left do not go up as often as down.
        int turns = 0;
        // The crossings are sorted, so one walk through them serves the whole row.
        auto next = crossings.begin();
        for (int x = 0; x < width; ++x) {
            for (; next != crossings.end() && next->first < static_cast<float>(x) + 0.5f; ++next)
                turns += next->second;
            // One distance is added for each pixel in the order of the squares, so the size so far
            // is the index of the present pixel.
            const float distance = std::sqrt(squares[distances.size()]) / reach;
            // At half the reach, a pixel inside gets 127.5 + 63.75, rounded to 191, and one
            // outside 64.
            distances.push_back(
                static_cast<uint8_t>(std::lround(127.5f + (turns != 0 ? distance : -distance) * 127.5f)));
        }
    }
    return distances;
}

}  // namespace Engine
