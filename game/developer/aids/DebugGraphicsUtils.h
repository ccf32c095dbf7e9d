#pragma once

struct TrackData;

namespace DebugGraphicsUtils {

/// Shows for a frame where points of a lap share a place of the grid: over each such place stands a rod for
/// every point, in the colour of its surface, and from the second one on in magenta. Says whether there are
/// any.
bool RenderTrackPointDuplicateGraphics(const TrackData& track, float verticalOffset);

}  // namespace DebugGraphicsUtils
