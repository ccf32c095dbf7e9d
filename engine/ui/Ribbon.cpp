/*
 * Samples a smooth curve through the points, cuts it to the part revealed and lays five bands side
 * by side along it: three stripes and a fading edge on either side. Draw has to fill middle before
 * it calls AddBand, which reads it and refills the same two buffers for each band.
 */
#include "engine/ui/Ribbon.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Ribbon)

namespace {

constexpr int steps = 14;  // between two points

// A curve from b to c that leads on smoothly to its neighbours.
Vector2 Curve(const Vector2& a, const Vector2& b, const Vector2& c, const Vector2& d, float t) {
    // At t = 0 this is b and at t = 1 it is c, so the curve passes through the points themselves.
    return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * (t * t) +
                   (3.f * b - a - 3.f * c + d) * (t * t * t));
}

}  // namespace

void Ribbon::Draw(Brush& brush) {
    if (points.size() < 2 || reveal <= 0) return;
    middle.clear();
    const size_t last = points.size() - 1;
    // The end points stand in for the neighbours they lack. Steps stop short of t = 1, where the
    // next piece begins, so only the very last point is added by itself: three points give 2 * 14
    // + 1 = 29 samples.
    for (size_t i = 0; i < last; ++i)
        for (int step = 0; step < steps; ++step)
            middle.push_back(Curve(points[i > 0 ? i - 1 : 0], points[i], points[i + 1],
                                   points[std::min(i + 2, last)], static_cast<float>(step) / steps));
    middle.push_back(points[last]);

    // Counted in samples, not in length: of 29 samples a reveal of 0.6 gives 16.8, so sample 17
    // moves to 0.8 of the way from 16 and 18 samples stay.
    const float end = std::min(reveal, 1.f) * static_cast<float>(middle.size() - 1);
    const auto whole = static_cast<size_t>(end);
    if (whole + 1 < middle.size()) {
        middle[whole + 1] = glm::mix(middle[whole], middle[whole + 1], end - static_cast<float>(whole));
        middle.resize(whole + 2);
    }

    const auto stripe = [this](std::string_view name) { return hasStripes ? Style::ColourOf(name) : colour; };
    const Colour sun = stripe("sun"), orange = stripe("orange"), flame = stripe("flame");
    constexpr float edge = 1;  // over which it fades, in canvas units
    // A width of 30 puts the borders of the stripes at -45, -15, 15 and 45.
    const float low = -1.5f * width, high = 1.5f * width;
    AddBand(brush, low - edge, low, sun.WithOpacity(0), sun);
    AddBand(brush, low, low + width, sun, sun);
    AddBand(brush, low + width, high - width, orange, orange);
    AddBand(brush, high - width, high, flame, flame);
    AddBand(brush, high, high + edge, flame, flame.WithOpacity(0));
}

// A part of the ribbon between two distances from its middle.
void Ribbon::AddBand(Brush& brush, float low, float high, const Colour& lowColour, const Colour& highColour) {
    corners.clear();
    triangles.clear();
    for (size_t i = 0; i < middle.size(); ++i) {
        const Vector2 way = middle[std::min(i + 1, middle.size() - 1)] - middle[i > 0 ? i - 1 : 0];
        // The way turned left by a quarter. The lower bound avoids a division by zero where
        // samples coincide.
        const Vector2 across = Vector2(-way.y, way.x) / std::max(glm::length(way), 0.001f);
        corners.push_back({middle[i] + across * low, lowColour});
        corners.push_back({middle[i] + across * high, highColour});
        if (i == 0) continue;
        // Each sample adds a low and a high corner; at i = 1 the triangles are 0, 1, 2 and 2, 1,
        // 3.
        const auto here = static_cast<uint32_t>(i) * 2;
        triangles.insert(triangles.end(), {here - 2, here - 1, here, here, here - 1, here + 1});
    }
    brush.Add(corners, triangles);
}

}  // namespace Engine
