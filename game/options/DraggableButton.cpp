/*
 * Tests points against the circle that a button's width spans; a point exactly on the rim is
 * outside.
 */
#include "game/options/DraggableButton.h"

#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

using namespace Engine;

ENGINE_TYPE(DraggableButton)

bool DraggableButton::IsInside(const Vector2& position) const {
    const Rectangle& own = *object().Find<Rectangle>();
    return glm::distance(position, own.position()) < own.size().x / 2;
}
