#include "game/editor/EditorPaper.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(EditorPaper)

void EditorPaper::Draw(Brush& brush) {
    const Vector2 size = editor().camera.hudSize;
    // The world shines through the upper part.
    const Colour top = Style::ColourOf("panelTop").WithOpacity(0.58f);
    const Colour middle = Style::ColourOf("chalk").WithOpacity(0.68f),
                 bottom = Style::ColourOf("panelBottom");
    const float high = size.y * 0.7f, low = size.y * 0.38f;
    brush.Add({.place = {0, high, size.x, size.y - high}, .top = top, .bottom = middle});
    brush.Add({.place = {0, low, size.x, high - low}, .top = middle, .bottom = bottom});
    brush.Add({.place = {0, 0, size.x, low}, .top = bottom, .bottom = bottom});
    DrawGrid(brush, 1, 1.5f, 0.2f);
    DrawGrid(brush, 5, 2, 0.42f);
}

void EditorPaper::DrawGrid(Brush& brush, float spacing, float width, float opacity) const {
    constexpr float closest = 12;  // units between two lines
    const auto& camera = editor().camera;
    if (spacing * camera.unitsPerMetre() < closest) return;
    const Colour line = Style::ColourOf("plainLip").WithOpacity(opacity);
    const auto add = [&](const Rect& place) { brush.Add({.place = place, .top = line, .bottom = line}); };
    const Rect area = camera.visibleArea();
    for (float x = std::ceil(area.left() / spacing) * spacing; x < area.right(); x += spacing)
        add({camera.TransformWorldPointToHUD({x, 0}).x - width / 2, 0, width, camera.hudSize.y});
    for (float y = std::ceil(area.bottom() / spacing) * spacing; y < area.top(); y += spacing)
        add({0, camera.TransformWorldPointToHUD({0, y}).y - width / 2, camera.hudSize.x, width});
}
