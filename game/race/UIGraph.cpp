/*
 * Keeps recent values in a ring and draws them as a filled area, scaled so that the least value
 * has no height and the greatest the full height. Draw sets the size of the ring from the width of
 * the rectangle, so Add does nothing while that size is still zero.
 */
#include "game/race/UIGraph.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(UIGraph)

void UIGraph::Add(float value) {
    if (values.empty()) return;
    endIndex = (endIndex + 1) % values.size();
    values[endIndex] = value;
}

void UIGraph::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    const auto count = static_cast<size_t>(std::max(RoundToInt(place.width), 0));
    if (count != values.size()) values.resize(count);
    if (count == 0) return;
    endIndex = std::min(endIndex, count - 1);
    const auto [least, most] = std::ranges::minmax(values);
    corners.clear();
    triangles.clear();
    for (size_t i = 0; i <= count; ++i) {
        // Equal values would leave a range of zero to divide by, so they lie flat at 0.
        const float share = least == most ? 0 : InverseLerp(least, most, values[(endIndex + i) % count]);
        const float x = place.x + place.width * static_cast<float>(i) / static_cast<float>(count);
        corners.push_back({{x, place.y + share * place.height}, colour});
        corners.push_back({{x, place.y}, colour});
        if (i == 0) continue;
        // Each column adds two corners, so column 1 has last = 2 and yields the triangles 0, 1, 2
        // and 1, 2, 3 between it and column 0.
        const auto last = static_cast<uint32_t>(i) * 2;
        triangles.insert(triangles.end(), {last - 2, last - 1, last, last - 1, last, last + 1});
    }
    brush.Add(corners, triangles);
}
