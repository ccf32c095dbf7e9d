#include "game/economy/BikePartRarity.h"

#include "engine/data/Style.h"

std::string BikePartRarityTools::GetTextColor(BikePartRarity rarity) {
    using enum BikePartRarity;
    const char* const name = rarity == Epic ? "epic" : rarity == Rare ? "rare" : "common";
    return Engine::Style::ColourOf(name).ToText();
}
