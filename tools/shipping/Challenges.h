#pragma once

#include "tools/shipping/ShippedTrack.h"

/// Lets many riders try each challenge of the track, on the bike that the track is made for. Whoever comes
/// nearest shows the next ones how. Tells which nobody fulfils in a race that he wins.
Faults FindHopelessChallenges(const ShippedTrack& track);
