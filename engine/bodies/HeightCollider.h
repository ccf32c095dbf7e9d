#pragma once

#include "engine/bodies/Collider.h"

#include <vector>

namespace Engine {

/// Ground that stands fast: a net of heights with equal meshes, whose middle lies at the centre. However
/// large it is, it costs nothing but its memory.
class HeightCollider : public Collider {
public:
    /// Takes the heights row after row, from left to right in each and from the front to the back, and how
    /// far they are apart in x and z.
    void SetHeights(std::vector<float> newHeights, size_t newColumns, const Vector2& newSpacing);

    ENGINE_DESCRIBE(HeightCollider, (Collider))

private:
    std::unique_ptr<Shape> MakeShape(const Vector3& scale, bool isMoving) const override;

    std::vector<float> heights;
    size_t columns = 0;
    Vector2 spacing{1};
};

}  // namespace Engine
