/*
 * Fits the plate around the text on creation and late in each frame, so that new words or another
 * fontSize are followed. The text gets its size before it is measured; an arrow then pushes the
 * plate or the text aside.
 */
#include "game/menus/Tooltip.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(Tooltip)

void Tooltip::UpdateBackground() {
    constexpr Vector2 least{16, 46};
    constexpr float padding = 16;  // left and right together
    text->size = fontSize;
    // A text of 100 by 30 becomes 100 by 46, and its plate 116 by 46.
    const Vector2 size = glm::max(text->renderedSize(), least);
    backgroundImage->SetSize({size.x + padding, size.y});
    if (!arrowImage) return;
    const Vector2 arrow = arrowImage->size();
    switch (arrowDirection) {
        case ArrowDirection::Left:
            return backgroundImage->SetPosition({arrow.x, 0});
        case ArrowDirection::Right:
            return backgroundImage->SetPosition({-arrow.x, 0});
        case ArrowDirection::Up:
            // Here the text moves, not the plate, by half the plate's height and the arrow's
            // width: a height of 46 and a width of 10 give 33.
            return text->rectangle().SetPosition({0, -size.y / 2 - arrow.x});
        case ArrowDirection::Down:
            return text->rectangle().SetPosition({0, size.y / 2 + arrow.x});
        case ArrowDirection::NoArrow:
            return;
    }
}
