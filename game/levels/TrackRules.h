#pragma once

#include "game/levels/TrackData.h"

/// Raises an Engine::FormatError for a track that no level can be built from. It has its extents already.
void RequireRideable(const TrackData& track);
