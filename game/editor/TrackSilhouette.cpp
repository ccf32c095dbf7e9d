/*
 * Draws the track of the editor as a row of narrow vertical columns, rebuilt from the camera and
 * the track data on every call of Draw. Each column takes its colour from GroundAt at its middle
 * and adds two pieces to the shared corner and index lists: the solid band and the fading ground.
 * The surface line gets its points in the same pass, and the brush receives all pieces at once at
 * the end.
 */
#include "game/editor/TrackSilhouette.h"

#include "engine/data/PerEnumerator.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/editor/Editor.h"
#include "game/levels/Level.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace Engine;

ENGINE_TYPE(TrackSilhouette)

namespace {

enum class Ground { Dirt, Sand, Mud, BeforeStart, LapLine, LaterLap, BehindEnd };
using enum Ground;
constexpr PerEnumerator<Ground, std::string_view> colourNames{
    {Dirt, "groundDirt"}, {Sand, "groundSand"}, {Mud, "groundMud"},    {BeforeStart, "red"},
    {LapLine, "chalk"},   {LaterLap, "rare"},   {BehindEnd, "lagoon"},
};

Ground GroundOf(TrackMaterial material) {
    switch (material) {
        case TrackMaterial::Sand:
            return Sand;
        case TrackMaterial::Mud:
            return Mud;
        case TrackMaterial::Dirt:
        case TrackMaterial::Void:
            break;
    }
    return Dirt;
}

// In the middle of a column that is so many metres wide. The line between two laps is never narrower.
Ground GroundAt(const TrackData& track, float x, float width) {
    const float length = track.lapLength(), laps = static_cast<float>(track.laps);
    // Clamped to the laps there are, so no line appears before the start or behind the end: with 3
    // laps of 100 m, x = 260 belongs to the line at 300, and so does x = 420.
    const float nearestLine = length * std::clamp(std::round(x / length), 0.0f, laps);
    // Comes first, because the lines at the start and the end would otherwise take the colours of
    // the areas beside them.
    if (std::abs(x - nearestLine) <= std::max(Level::vertexSpacing, width / 2)) return LapLine;
    if (x <= track.left()) return BeforeStart;
    if (x >= length * laps) return BehindEnd;
    return x >= track.right() ? LaterLap : GroundOf(track.GetMaterial(x));
}

}  // namespace

void TrackSilhouette::Draw(Brush& brush) {
    constexpr float thickness = 0.4f;                   // of the band, in metres
    constexpr float columnWidth = 4;                    // in units of the canvas, like the next one
    constexpr float fadeHeight = 420, opacity = 0.42f;  // of the ground

    const auto& camera = editor().camera;
    const TrackData& track = editor().intermediateTrackData();
    PerEnumerator<Ground, Colour> colours;
    std::ranges::transform(colourNames, colours.begin(), Style::ColourOf);

    corners.clear();
    triangles.clear();
    // A piece between two heights at its left and two at its right.
    const auto add = [&](const Vector2& left, const Vector2& right, const Vector2& lowLeft,
                         const Vector2& lowRight, const std::array<Colour, 4>& tints) {
        const auto first = static_cast<uint32_t>(corners.size());
        corners.insert(corners.end(),
                       {{left, tints[0]}, {right, tints[1]}, {lowLeft, tints[2]}, {lowRight, tints[3]}});
        // Two triangles that share the diagonal from right to lowLeft. The second piece starts at
        // corner 4 and gets 4, 5, 6, 6, 5, 7.
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(first + corner);
    };

    const Vector2 band(0, thickness * camera.unitsPerMetre());
    const float step = columnWidth / camera.unitsPerMetre();
    const Rect area = camera.visibleArea();
    const auto placeAt = [&](float x) { return camera.TransformWorldPointToHUD({x, track.GetElevation(x)}); };
    // The columns stand still in the world while the board moves.
    float x = std::floor(area.left() / step) * step;
    Vector2 left = placeAt(x);
    line->points = {left};
    for (; x < area.right(); x += step) {
        const Vector2 right = placeAt(x + step);
        const Colour& colour = colours[GroundAt(track, x + step / 2, step)];
        // At a height of 210 the clamp gives 0.5 and the opacity is 0.21. From 420 upwards it
        // stays 0.42.
        const auto faded = [&](const Vector2& place) {
            return colour.WithOpacity(opacity * std::clamp(place.y / fadeHeight, 0.0f, 1.0f));
        };
        add(left, right, left - band, right - band, {colour, colour, colour, colour});
        add(left - band, right - band, {left.x, 0}, {right.x, 0},
            {faded(left), faded(right), colour.WithOpacity(0), colour.WithOpacity(0)});
        // The right edge becomes the next column's left one, so neighbours meet without a gap.
        line->points.push_back(left = right);
    }
    brush.Add(corners, triangles);
}
