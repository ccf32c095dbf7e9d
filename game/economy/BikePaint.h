#pragma once

#include "game/economy/BikePart.h"
#include "game/economy/BikePartDecal.h"

/// What players can paint the parts of their bikes with.
namespace BikePaint {

/// For how many surfaces of such a part they choose a colour: tires and wheels have one for each end. An ecu
/// takes neither colours nor decals.
size_t CountColors(BikePartType type);
/// Whether a decal is made for a part. Those for tires and wheels fit all tiers.
bool Fits(const BikePartDecal& decal, const BikePart& part);

}  // namespace BikePaint
