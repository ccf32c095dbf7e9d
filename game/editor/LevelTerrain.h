#pragma once

#include "game/editor/Change.h"

namespace LevelEditor::LevelTerrain {

/// Whether the track rises or falls from one point to the next in a step that nobody rides over.
bool isCliff(const TrackPoint& left, const TrackPoint& right);

/// The steps within an area, as the points on both sides of each. They are at least 2 m apart, and in a wide
/// area more, so that there are never more than 10.
std::vector<std::pair<TrackPoint, TrackPoint>> FindCliffs(const TrackData& track, const Engine::Rect& area);

/// Takes a step out: the track behind it is raised or lowered to the height before it.
Change LevelPoints(const TrackData& track, const TrackPoint& left, const TrackPoint& right);

}  // namespace LevelEditor::LevelTerrain
