#pragma once

#include "game/levels/TrackData.h"

/// Makes a course of a lap: gives it its extents and samples its heights at a distance of `step` metres. A
/// file can bring any points and any samples along, so this is the only way to a level, to a race and to the
/// server's lists. Raises an Engine::FormatError for a track that nobody can ride.
void BuildCourse(TrackData& track, float step);
