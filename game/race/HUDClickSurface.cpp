#include "game/race/HUDClickSurface.h"

#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

#include <glm/common.hpp>

using namespace Engine;

ENGINE_TYPE(HUDClickSurface)

void HUDClickSurface::OnFirstFrame() {
    constexpr float inchesInCentimetre = 0.39370078f;
    const Vector3 corner = rectangle().worldCorners()[0], opposite = rectangle().worldCorners()[2];
    const Camera& viewer = *object().FindInParents<Canvas>()->viewer();
    const Vector2 pixels(viewer.WorldToScreen(opposite) - viewer.WorldToScreen(corner));
    const float finger = Screen::dotsPerInch() * inchesInCentimetre;
    rectangle().SetSize(rectangle().size() * glm::max(Vector2(finger) / pixels, Vector2(1)));
}
