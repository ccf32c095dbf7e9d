/*
 * Derives the number of colours from the type; Fits reads a count of 2 as fitting any tier.
 */
#include "game/economy/BikePaint.h"

size_t BikePaint::CountColors(BikePartType type) {
    if (type == BikePartType::Ecu) return 0;
    return type == BikePartType::Tires || type == BikePartType::Wheels ? 2 : 1;
}

bool BikePaint::Fits(const BikePartDecal& decal, const BikePart& part) {
    return decal.type == part.type && (decal.tier == part.tier || CountColors(part.type) == 2);
}
