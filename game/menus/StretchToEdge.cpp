/*
 * Pushes the chosen edges outwards by the margins of the canvas root, on creation and again in
 * each frame, so that changed margins are followed.
 */
#include "game/menus/StretchToEdge.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

using namespace Engine;

ENGINE_TYPE(StretchToEdge)

void StretchToEdge::OnFrame() {
    const Canvas* canvas = object().FindInParents<Canvas>();
    if (!canvas) return;
    const Vector4& margins = canvas->root().margins();
    Rectangle& rectangle = object().FindOrAdd<Rectangle>();
    // The lower offsets lead outwards when negative, the upper ones when positive: a left margin
    // of 40 gives -40, a right one +40.
    if (stretchToLeft) rectangle.offsetMin.x = -margins.x;
    if (stretchToBottom) rectangle.offsetMin.y = -margins.y;
    if (stretchToRight) rectangle.offsetMax.x = margins.z;
    if (stretchToTop) rectangle.offsetMax.y = margins.w;
}
