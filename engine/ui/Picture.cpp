/*
 * Turns pictures and lines into quads and triangles for the Brush. Picture::Draw takes one of
 * three ways: nine slices when there is a border, a fan for a clock that is not full, else a
 * single quad. Polyline::Draw sets a pair of corners at each point and joins neighbouring pairs.
 */
#include "engine/ui/Picture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Engine {

ENGINE_TYPE(Picture, Polyline)

void Picture::Draw(Brush& brush) {
    if (!texture) return;
    Rect place = rectangle().rect();
    // Returns before the fit and the fill, so neither affects a picture with a border.
    if (border > 0) return DrawSlices(brush, place);
    if (keepsShape) {
        const Vector2 size(texture->image().width(), texture->image().height());
        const Vector2 share = place.size() / size;
        // A 200 by 100 picture in a square of 100 has shares of 0.5 and 1: the smaller shows it at
        // 100 by 50, the larger at 200 by 100, beyond the rectangle.
        const float scale = covers ? std::max(share.x, share.y) : std::min(share.x, share.y);
        const Vector2 shown = size * scale, centre = place.centre();
        place = {centre.x - shown.x / 2, centre.y - shown.y / 2, shown.x, shown.y};
    }
    const float share = std::clamp(amount, 0.f, 1.f);
    if (fill == Fill::Clock && share < 1) return DrawClock(brush, place);
    Rect part{0, 0, 1, 1};
    if (fill == Fill::FromLeft) part.width = share;
    if (fill == Fill::FromBottom) part.height = share;
    // Place and texture part shrink by the same share, so the picture is cut off and not squeezed.
    place.width *= part.width;
    place.height *= part.height;
    brush.AddPicture(texture, place, colour, part);
}

void Picture::DrawSlices(Brush& brush, const Rect& place) const {
    const Vector2 size(texture->image().width(), texture->image().height());
    // Four lines each way; where there is no room for both edges, they share what there is.
    const Vector2 edge = glm::min(Vector2(border * borderScale), place.size() / 2.f);
    // Stays whole even where edge was limited, so a narrow place squeezes the edges instead of
    // cutting them.
    const Vector2 edgePart = Vector2(border) / size;
    const std::array<float, 4> x{place.left(), place.left() + edge.x, place.right() - edge.x, place.right()};
    const std::array<float, 4> y{place.bottom(), place.bottom() + edge.y, place.top() - edge.y, place.top()};
    const std::array<float, 4> u{0, edgePart.x, 1 - edgePart.x, 1};
    const std::array<float, 4> v{0, edgePart.y, 1 - edgePart.y, 1};
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            brush.AddPicture(texture, Rect::FromEdges(x[column], y[row], x[column + 1], y[row + 1]), colour,
                             Rect::FromEdges(u[column], v[row], u[column + 1], v[row + 1]));
}

void Picture::DrawClock(Brush& brush, const Rect& place) const {
    // A fan around the middle: its corners lie where the hand meets the edge of the square from -1 to 1.
    std::array<Brush::Corner, 7> corners;
    // Enough for the longest fan: the middle, the top, four corners of the square and the end of
    // the hand make five triangles.
    std::array<uint32_t, 15> triangles;
    const auto at = [&](const Vector2& spot) {
        const Vector2 uv = spot * 0.5f + 0.5f;
        return Brush::Corner{Vector2(place.x, place.y) + uv * place.size(), colour, uv};
    };
    const float end = std::clamp(amount, 0.f, 1.f) * 2 * std::numbers::pi_v<float>;
    corners[0] = at({0, 0});
    corners[1] = at({0, 1});
    size_t count = 2;
    for (int i = 0;; ++i) {
        const float corner = (0.25f + 0.5f * static_cast<float>(i)) * std::numbers::pi_v<float>;
        // At an amount of 0.25 the end is at 90 degrees: i = 0 adds the corner at 45, i = 1 adds
        // (1, 0) and stops. As end is at most 360 degrees, the loop stops by i = 4, whose corner
        // is at 405.
        const float angle = std::min(corner, end);
        const Vector2 hand(std::sin(angle), std::cos(angle));
        corners[count++] = at(hand / std::max(std::abs(hand.x), std::abs(hand.y)));
        if (end <= corner) break;
    }
    for (uint32_t i = 0; i + 2 < count; ++i) {
        triangles[i * 3] = 0;
        triangles[i * 3 + 1] = i + 1;
        triangles[i * 3 + 2] = i + 2;
    }
    brush.Add({corners.data(), count}, {triangles.data(), (count - 2) * 3}, texture);
}

void Polyline::Draw(Brush& brush) {
    corners.clear();
    triangles.clear();
    const size_t count = points.size();
    if (count < 2) return;
    const auto direction = [&](size_t from, size_t to) {
        const Vector2 way = points[to] - points[from];
        const float length = glm::length(way);
        // Equal points give zero, which is also how the ends of an open line get no direction
        // beyond them.
        return length > 0 ? way / length : Vector2(0);
    };
    for (size_t i = 0; i < count; ++i) {
        const size_t before = i > 0 ? i - 1 : isClosed ? count - 1 : 0;
        const size_t after = i + 1 < count ? i + 1 : isClosed ? 0 : i;
        const Vector2 in = direction(before, i), out = direction(i, after);
        Vector2 along = in + out;
        // Where the line turns straight back, both directions cancel out and the incoming one is
        // used.
        along = glm::length(along) > 0.01f ? glm::normalize(along) : in;
        const Vector2 across(-along.y, along.x);
        // At a bend the edges meet farther out, but not endlessly far.
        const Vector2 straight = out == Vector2(0) ? in : out;
        // A right-angled bend with width 4 reaches 2 / 0.71, about 2.8; the 0.4 limits sharper
        // ones to 5.
        const float reach = width / 2 / std::max(std::abs(glm::dot(along, straight)), 0.4f);
        corners.push_back({points[i] + across * reach, colour});
        corners.push_back({points[i] - across * reach, colour});
    }
    const uint32_t pairs = static_cast<uint32_t>(count);
    for (uint32_t i = 0; i + (isClosed ? 0 : 1) < pairs; ++i) {
        // Point i owns corners 2i and 2i + 1; the remainder leads a closed line from its last
        // point to the first.
        const uint32_t here = i * 2, there = (i + 1) % pairs * 2;
        for (const uint32_t corner : {here, here + 1, there, there, here + 1, there + 1})
            triangles.push_back(corner);
    }
    brush.Add(corners, triangles);
}

}  // namespace Engine
