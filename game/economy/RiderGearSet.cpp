#include "game/economy/RiderGearSet.h"

const RiderGearSet::Garment& RiderGearSet::GarmentOf(RiderGearType type) const {
    static const Garment none;
    return type == RiderGearType::Set ? none : garments.at(static_cast<size_t>(type));
}
