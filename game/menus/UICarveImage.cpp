/*
 * Draws a cover with one rectangular hole around the joint bounds of its targets, and counts only
 * points outside that hole as its own. Draw() and Contains() both ask FindHole(), which works from
 * the targets' present corners, so moving targets are followed. The margin widens only the drawn
 * hole.
 */
#include "game/menus/UICarveImage.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(UICarveImage)

std::optional<Rect> UICarveImage::FindHole() const {
    rectangle().Place();
    // Starts the wrong way round, so that the first corner replaces both. If no target is set, low
    // stays above high, which means that there is no hole.
    Vector2 low(INFINITY), high(-INFINITY);
    for (const auto& target : carveTargets) {
        if (!target) continue;
        for (const Vector3& corner : target->worldCorners()) {
            const Vector2 place(object().transform.ToLocal(corner));
            low = glm::min(low, place);
            high = glm::max(high, place);
        }
    }
    if (low.x > high.x) return std::nullopt;
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

void UICarveImage::Draw(Brush& brush) {
    const Rect whole = rectangle().rect();
    const auto add = [&](float left, float bottom, float right, float top) {
        const Brush::Corner corners[]{{{left, bottom}, colour},
                                      {{left, top}, colour},
                                      {{right, top}, colour},
                                      {{right, bottom}, colour}};
        constexpr uint32_t triangles[]{0, 1, 2, 2, 3, 0};
        // Where the hole reaches the cover's edge or beyond, a strip has no extent left and is
        // dropped.
        if (left < right && bottom < top) brush.Add(corners, triangles);
    };
    const auto hole = FindHole();
    if (!hole) return add(whole.left(), whole.bottom(), whole.right(), whole.top());
    const float left = hole->left() - margin, right = hole->right() + margin;
    // The side strips take the full height and the other two only the hole's width, so a
    // translucent colour is not laid on twice. For a cover from 0 to 100, a hole from 40 to 60 and
    // a margin of 5, the sides cover 0 to 35 and 65 to 100, the others 35 to 65 across.
    add(whole.left(), whole.bottom(), left, whole.top());
    add(right, whole.bottom(), whole.right(), whole.top());
    add(left, whole.bottom(), right, hole->bottom() - margin);
    add(left, hole->top() + margin, right, whole.top());
}

bool UICarveImage::Contains(const Vector2& point) const {
    // Clamping leaves a point in the hole unchanged: with a hole from 40 to 60, 50 stays 50, but
    // 70 becomes 60 and so lies on the cover.
    const auto hole = FindHole();
    // The hole's edge belongs to it.
    return !hole || point != glm::clamp(point, {hole->left(), hole->bottom()}, {hole->right(), hole->top()});
}
