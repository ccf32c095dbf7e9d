#pragma once

#include "tools/shipping/ShippedTrack.h"

/// A good driver rides the track on the best bike. Tells where a player would see past the world, on the
/// widest of screens, and for how long he flies without seeing where he lands or what lies below him.
Faults FindBadViews(const ShippedTrack& track);
