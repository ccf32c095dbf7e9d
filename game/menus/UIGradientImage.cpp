/*
 * Draws the rectangle as one quad with a colour at each corner, and leaves the blend between them
 * to the drawing. The direction decides which corners get which colour, and the graphic's own
 * colour is multiplied in.
 */
#include "game/menus/UIGradientImage.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

using namespace Engine;

ENGINE_TYPE(UIGradientImage)

void UIGradientImage::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    const auto at = [&](float x, float y) {
        const float share = direction == Direction::TopToBottom   ? 1 - y
                            : direction == Direction::LeftToRight ? x
                            : direction == Direction::BottomToTop ? y
                                                                  : 1 - x;
        // Corners have a share of exactly 0 or 1, so this only tells the two ends apart: from top
        // to bottom, y = 1 gives 0 and firstColor, y = 0 gives 1 and secondColor.
        const Colour& one = share < 0.5f ? firstColor : secondColor;
        const Colour mixed{one.r * colour.r, one.g * colour.g, one.b * colour.b, one.a * colour.a};
        return Brush::Corner{{place.x + place.width * x, place.y + place.height * y}, mixed};
    };
    const Brush::Corner corners[]{at(0, 0), at(0, 1), at(1, 1), at(1, 0)};
    constexpr uint32_t triangles[]{0, 1, 2, 2, 3, 0};
    brush.Add(corners, triangles);
}
