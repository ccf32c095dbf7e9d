/*
 * Finds a garment's display name by its localization key.
 */
#include "game/economy/RiderGearDecal.h"

#include "engine/data/Localisation.h"

std::string RiderGearDecal::localizedName() const {
    return Engine::Localisation::Text(localizationKey);
}
