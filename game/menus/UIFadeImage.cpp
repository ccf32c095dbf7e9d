/*
 * Lays a texture over the rectangle in its own pixel size and lets it fade downwards. Three rows
 * of corners form two bands: opacity rises from stepMin to stepMax and stays full up to the top.
 * Below stepMin nothing is drawn, nor is anything without a texture.
 */
#include "game/menus/UIFadeImage.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"
#include "engine/ui/Rectangle.h"

#include <vector>

using namespace Engine;

ENGINE_TYPE(UIFadeImage)

void UIFadeImage::Draw(Brush& brush) {
    if (!texture) return;
    const Rect place = rectangle().rect();
    const Vector2 size(texture->image().width(), texture->image().height());
    // A width of 256 and a texture of 64 give 4 repeats at a scaling of 1; coordinates beyond 1
    // need a texture that repeats.
    const Vector2 repeats = scaling * Vector2(place.width, place.height) / size;
    std::vector<Brush::Corner> corners;
    const auto addRow = [&](float y, float opacity) {
        const Colour faded = colour.WithOpacity(colour.a * opacity);
        for (const float x : {0.f, 1.f})
            corners.push_back({{place.x + place.width * x, place.y + place.height * y},
                               faded,
                               offset / size + repeats * Vector2(x, y)});
    };
    addRow(stepMin, 0);
    addRow(stepMax, 1);
    addRow(1, 1);
    constexpr uint32_t triangles[]{0, 1, 2, 1, 2, 3, 2, 3, 4, 3, 4, 5};
    brush.Add(corners, triangles, texture);
}
