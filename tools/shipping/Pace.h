#pragma once

#include "tools/shipping/ShippedTrack.h"

/// How fast a track is, as a line of art/economy/pace.csv: the seconds of its ghosts, then those of a good
/// rider on bikes of power 0, 2 and so on to 22. The last two are on a bike of the track's tier: those of a
/// middling rider, and of somebody who holds the throttle and does nothing else.
std::string MeasurePace(const ShippedTrack& track);
