#include "game/menus/ButtonUsePolygonCollider.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(ButtonUsePolygonCollider)

// A ray to the right leaves the shape one time more than it enters it.
bool ButtonUsePolygonCollider::Contains(const Vector2& point) const {
    bool isInside = false;
    for (size_t i = 0; i < points.size(); ++i) {
        const Vector2 &a = points[i], &b = points[(i + 1) % points.size()];
        if ((a.y > point.y) == (b.y > point.y)) continue;
        if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}
