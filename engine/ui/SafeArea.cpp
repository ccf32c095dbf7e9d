/*
 * Copies the margins of the canvas's root into its rectangle at creation and in every frame, so
 * changed margins need no event.
 */
#include "engine/ui/SafeArea.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

namespace Engine {

ENGINE_TYPE(SafeArea)

void SafeArea::OnFrame() {
    const Canvas* canvas = object().FindInParents<Canvas>();
    if (!canvas) return;
    const Vector4& margins = canvas->root().margins();
    Rectangle& rectangle = object().FindOrAdd<Rectangle>();
    // Spreads the anchors over the parent; only then are the offsets distances from its edges.
    rectangle.SetMargin(0);
    rectangle.offsetMin = {margins.x, margins.y};
    rectangle.offsetMax = {-margins.z, -margins.w};
}

}  // namespace Engine
