/*
 * Enlarges a rectangle once, on its first frame, until it is no smaller on the screen than a
 * finger.
 */
#include "game/race/HUDClickSurface.h"

#include "engine/data/Type.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/foundation/CameraUtil.h"

#include <glm/common.hpp>

using namespace Engine;

ENGINE_TYPE(HUDClickSurface)

void HUDClickSurface::OnFirstFrame() {
    const Vector3 corner = rectangle().worldCorners()[0], opposite = rectangle().worldCorners()[2];
    const Camera& viewer = *object().FindInParents<Canvas>()->viewer();
    const Vector2 pixels(viewer.WorldToScreen(opposite) - viewer.WorldToScreen(corner));
    const Vector2 finger(Utils::CameraUtil::FingerWidthInScreen());
    // At 50 by 200 pixels and a finger of 100, the factors are 2 and 1: it grows in width only,
    // and never shrinks.
    rectangle().SetSize(rectangle().size() * glm::max(finger / pixels, Vector2(1)));
}
