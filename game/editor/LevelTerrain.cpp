/*
 * Finds steep steps between neighbouring points of a track and builds the change that takes one
 * out. FindCliffs returns copies of the points on both sides of a step, and such a pair is what
 * LevelPoints takes.
 */
#include "game/editor/LevelTerrain.h"

#include <algorithm>
#include <cmath>

namespace LevelEditor::LevelTerrain {

// Below 0.1 m of width the ratio would say little, so there the height alone decides. A step 0.5 m
// wide has to be higher than 1.5 m.
bool isCliff(const TrackPoint& left, const TrackPoint& right) {
    const Engine::Vector3 way = glm::abs(right.position - left.position);
    return way.x < 0.1f ? way.y >= 0.3f : way.y > 3 * way.x;
}

std::vector<std::pair<TrackPoint, TrackPoint>> FindCliffs(const TrackData& track, const Engine::Rect& area) {
    constexpr size_t most = 10;
    // An area 110 m wide gives 110 / 11 = 10 m; below 22 m the minimum of 2 m holds. The distance
    // is measured between the middles of steps, from the last one that was kept.
    const float spacing = std::max(2.0f, area.width / (most + 1));
    const TrackPoints points = track.GetTrackPointsInBetween(area.left(), area.right(), true, true);
    std::vector<std::pair<TrackPoint, TrackPoint>> cliffs;
    const auto middle = [](const TrackPoint& left, const TrackPoint& right) {
        return (left.position.x + right.position.x) / 2;
    };
    for (size_t i = 1; i < points.size() && cliffs.size() < most; ++i) {
        const TrackPoint &left = *points[i - 1], &right = *points[i];
        const bool isFarEnough =
            cliffs.empty() ||
            middle(left, right) >= middle(cliffs.back().first, cliffs.back().second) + spacing;
        if (isFarEnough && isCliff(left, right)) cliffs.emplace_back(left, right);
    }
    return cliffs;
}

Change LevelPoints(const TrackData& track, const TrackPoint& left, const TrackPoint& right) {
    // Right at a step without a width the track would still have its lower height.
    const float width = std::max(right.position.x - left.position.x, 0.01f);
    Change change;
    change.areaBefore = Change::ClampToInside({left.position.x, 0, width, 0}, track);
    change.edgeHandlingMode = Change::EdgeHandlingMode::Elevate;
    // The new point goes on like the right one, but arrives at the height and with the left handle
    // of the left one.
    TrackPoint level = right;
    level.position = {change.areaBefore.left(), left.position.y, 0};
    level.controlLocalLeft = left.controlLocalLeft;
    change.clipAfter = TrackClip({level.position.x, level.position.y, 0, 0});
    change.clipAfter.AddTrackPoint(level);
    return change;
}

}  // namespace LevelEditor::LevelTerrain
