/*
 * Builds the texts for a decal in the player's language; its translated name is set into a pattern
 * for the type of part.
 */
#include "game/economy/BikePartDecal.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"

using Engine::Localisation::Text;

std::string BikePartDecal::localizedTierDecal() const {
    if (tier == 0) return Text("Store/All_Tiers_Decal");
    return Text("Store/Tier_Decal", {{"TIER", std::to_string(tier)}});
}

std::string BikePartDecal::localizedName() const {
    return Text("Store/Name_" + Engine::NameOf(type), {{"NAME", Text(localizationKey)}});
}
