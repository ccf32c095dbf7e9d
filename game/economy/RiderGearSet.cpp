/*
 * Finds an outfit's translated name and its garments.
 */
#include "game/economy/RiderGearSet.h"

#include "engine/data/Localisation.h"

std::string RiderGearSet::localizedName() const {
    return Engine::Localisation::Text("CSV/Set_" + id);
}

const RiderGearSet::Garment& RiderGearSet::GarmentOf(RiderGearType type) const {
    static const Garment none;
    // Set is 6, one past the array, where at() would throw.
    return type == RiderGearType::Set ? none : garments.at(static_cast<size_t>(type));
}
