/*
 * Draws a ring gauge from its own triangles: a whole ring in the back colour, then over it an arc
 * in the main colour, as long as the value. Both come from AddArc, which lays a strip along the
 * arc and rounds the ends of one that is not whole.
 */
#include "engine/ui/Dial.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Engine {

ENGINE_TYPE(Dial)

void Dial::Draw(Brush& brush) {
    AddArc(brush, 1, back);
    if (value > 0) AddArc(brush, std::min(value, 1.f), colour);
}

// From the top on clockwise, with round ends.
void Dial::AddArc(Brush& brush, float share, const Colour& arcColour) const {
    constexpr int steps = 96;  // of a whole ring
    constexpr float edge = 1;  // over which it fades, in canvas units
    const Rect place = rectangle().rect();
    const Vector2 centre = place.centre();
    const float outer = std::min(place.width, place.height) / 2, inner = outer - thickness;
    const std::array<std::pair<float, Colour>, 4> rims{{{inner - edge, arcColour.WithOpacity(0)},
                                                        {inner, arcColour},
                                                        {outer, arcColour},
                                                        {outer + edge, arcColour.WithOpacity(0)}}};
    const auto towards = [](float turn) {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        // Sine and cosine are swapped so that 0 is the top, (0, 1), and a quarter turn is the
        // right, (1, 0).
        return Vector2(std::sin(angle), std::cos(angle));
    };
    std::vector<Brush::Corner> corners;
    std::vector<uint32_t> triangles;
    // A share of 0.25 takes 24 steps. At least one is needed, as the count divides below.
    const int count = std::max(1, static_cast<int>(std::ceil(share * steps)));
    for (int step = 0; step <= count; ++step) {
        const Vector2 way = towards(share * static_cast<float>(step) / static_cast<float>(count));
        for (const auto& [radius, rimColour] : rims) corners.push_back({centre + way * radius, rimColour});
        if (step == 0) continue;
        // Each step adds four corners, one per rim. At step 1, rim 0 gives the triangles 0, 1, 4
        // and 4, 1, 5, which join it to the step before.
        const auto here = static_cast<uint32_t>(step) * 4;
        for (uint32_t rim = 0; rim < 3; ++rim)
            triangles.insert(triangles.end(), {here + rim - 4, here + rim - 3, here + rim, here + rim,
                                               here + rim - 3, here + rim + 1});
    }
    brush.Add(corners, triangles);
    if (share >= 1) return;
    // A disc as wide as the ring sits on each end, so the arc reaches half a thickness further
    // than its share.
    for (const float end : {0.f, share}) {
        const Vector2 middle = centre + towards(end) * (inner + thickness / 2);
        const float radius = thickness / 2;
        brush.Add({.place = {middle.x - radius, middle.y - radius, thickness, thickness},
                   .top = arcColour,
                   .bottom = arcColour,
                   .radius = radius});
    }
}

}  // namespace Engine
