/*
 * Picks the text colour of a rarity from ColorScheme: Epic and Rare have their own, everything
 * else gets that of Common.
 */
#include "game/economy/BikePartRarity.h"

#include "game/foundation/ColorScheme.h"

std::string BikePartRarityTools::GetTextColor(BikePartRarity rarity) {
    using enum ColorScheme::ColorEnum;
    return ColorScheme::GetHtmlStringRGB(rarity == BikePartRarity::Epic   ? Epic
                                         : rarity == BikePartRarity::Rare ? Rare
                                                                          : Common);
}
