#pragma once

#include "game/levels/TrackData.h"

/// Points of a lap; a long one that was drawn by hand has a thousand.
inline constexpr size_t mostTrackPoints = 30'000;

/// Makes a course of a lap: gives it its extents and samples its heights at a distance of `step` metres. A
/// file can bring any points and any samples along, so this is the only way to a level, to a race and to the
/// server's lists. Raises an Engine::FormatError for a track that nobody can ride.
void BuildCourse(TrackData& track, float step);
