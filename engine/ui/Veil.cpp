/*
 * Fills its rectangle with one colour, then has the canvas draw the lifted objects once more above
 * it; the hit test leaves holes where they stand.
 */
#include "engine/ui/Veil.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>

namespace Engine {

ENGINE_TYPE(Veil)

bool Veil::Contains(const Vector2& point) const {
    // Out of the veil's own coordinates, since a lifted object may belong to another canvas.
    const Vector3 place(object().transform.matrix() * Vector4(point, 0, 1));
    return std::ranges::none_of(lifted, [&](const Ref<SceneObject>& other) {
        return other && other->isActive() && other->Find<Rectangle>()->Contains(place);
    });
}

void Veil::Draw(Brush& brush) {
    brush.Add(Brush::Plate{.place = rectangle().rect(), .top = colour, .bottom = colour});
    Canvas& canvas = *object().FindInParents<Canvas>();
    for (const Ref<SceneObject>& other : lifted)
        if (other && other->isActive()) canvas.DrawAsWell(*other);
}

}  // namespace Engine
