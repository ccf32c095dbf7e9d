/*
 * Paints a gradient over the whole overlay and then two grids on top, for 1 and for 5 metres. The
 * grids follow the camera's place and zoom, while the gradient depends only on the size of the
 * overlay.
 */
#include "game/editor/EditorPaper.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"

#include <cmath>
#include <utility>
#include <vector>

using namespace Engine;

ENGINE_TYPE(EditorPaper)

void EditorPaper::Draw(Brush& brush) {
    // The world shines through the upper part.
    const Colour bottom = Style::ColourOf("panelBottom");
    // Shares of the overlay's height, from the bottom up. The first two have the same colour, so
    // on an overlay 720 units high the lowest 273.6 are even.
    const std::pair<float, Colour> heights[]{{0, bottom},
                                             {0.38f, bottom},
                                             {0.7f, Style::ColourOf("chalk").WithOpacity(0.68f)},
                                             {1, Style::ColourOf("panelTop").WithOpacity(0.58f)}};
    const Vector2 size = editor().camera.hudSize;
    std::vector<Brush::Corner> corners;
    std::vector<uint32_t> triangles;
    for (const auto& [share, colour] : heights) {
        const auto next = static_cast<uint32_t>(corners.size());
        corners.insert(corners.end(), {{{0, share * size.y}, colour}, {{size.x, share * size.y}, colour}});
        // Each height after the first closes a strip with the one before. With next at 2 the
        // triangles are 0, 2, 1 and 1, 2, 3.
        if (next > 0) triangles.insert(triangles.end(), {next - 2, next, next - 1, next - 1, next, next + 1});
    }
    brush.Add(corners, triangles);
    DrawGrid(brush, 1, 1.5f, 0.2f);
    DrawGrid(brush, 5, 2, 0.42f);
}

void EditorPaper::DrawGrid(Brush& brush, float spacing, float width, float opacity) const {
    constexpr float closest = 12;  // units between two lines
    const auto& camera = editor().camera;
    // At 720 units of height and an orthographicSize of 40 a metre takes 9 units: the fine grid is
    // left out, the coarse one, with 45, stays.
    if (spacing * camera.unitsPerMetre() < closest) return;
    const Colour line = Style::ColourOf("plainLip").WithOpacity(opacity);
    const auto add = [&](const Rect& place) { brush.Add({.place = place, .top = line, .bottom = line}); };
    const Rect area = camera.visibleArea();
    // Begins at the first multiple of the spacing inside the area, for example at -2 for an edge
    // at -2.2, so that the lines stay fixed to the world.
    for (float x = std::ceil(area.left() / spacing) * spacing; x < area.right(); x += spacing)
        add({camera.TransformWorldPointToHUD({x, 0}).x - width / 2, 0, width, camera.hudSize.y});
    for (float y = std::ceil(area.bottom() / spacing) * spacing; y < area.top(); y += spacing)
        add({0, camera.TransformWorldPointToHUD({0, y}).y - width / 2, camera.hudSize.x, width});
}
