/*
 * Draws stacked rods where neighbouring points in the list round to the same column of the grid.
 * One pass is enough because each point is compared with the column before it, so the points are
 * expected in order of their place.
 */
#include "game/developer/aids/DebugGraphicsUtils.h"

#include "engine/draw/DebugLines.h"
#include "engine/math/Scalar.h"
#include "game/levels/Level.h"

using namespace Engine;

namespace {

Colour ColourOf(TrackMaterial material) {
    switch (material) {
        case TrackMaterial::Dirt:
            return {0.5529f, 0.3137f, 0, 1};
        case TrackMaterial::Sand:
            return {0.7235f, 0.7087f, 0.3098f, 1};
        case TrackMaterial::Mud:
            return {0.3569f, 0.2941f, 0.2117f, 1};
        case TrackMaterial::Void:
            break;
    }
    return Colour::white;
}

}  // namespace

bool DebugGraphicsUtils::RenderTrackPointDuplicateGraphics(const TrackData& track, float verticalOffset) {
    constexpr float front = -2;  // depth
    bool hasDuplicates = false;
    int lastColumn = -1, number = 0;
    const TrackPoint* first = nullptr;
    const auto showRod = [&](const Colour& colour) {
        const Vector3 foot(track.left() + Level::vertexSpacing * static_cast<float>(lastColumn),
                           track.points.front()->position.y + static_cast<float>(number) + verticalOffset,
                           front);
        DebugLines::Add(foot, foot + Vector3(0, 0.9f, 0), colour);
    };
    for (const auto& point : track.points) {
        // Rounds to the nearest column: points at 1.9 and 2.1 spacings from the left both fall on
        // column 2.
        const int column = RoundToInt((point->position.x - track.left()) / Level::vertexSpacing);
        if (column != lastColumn) {
            lastColumn = column;
            number = 0;
            first = point.get();
            continue;
        }
        hasDuplicates = true;
        // The first rod waits for a second point, so single points show nothing. Three points give
        // rods at the heights 0, 1 and 2, with the surface colour lowest.
        if (number == 0) showRod(ColourOf(first->material));
        ++number;
        showRod({1, 0, 1, 1});
    }
    return hasDuplicates;
}
