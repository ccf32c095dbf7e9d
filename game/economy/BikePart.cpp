#include "game/economy/BikePart.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "game/backend/records/Equipment.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/foundation/StringExt.h"

#include <tuple>

using Engine::Localisation::Text;

int BikePart::numMeshes() const {
    switch (type) {
        case BikePartType::Engine:
        case BikePartType::Ecu:
            return 1;
        case BikePartType::Suspension:
            return 3;
        default:
            return 2;
    }
}

int BikePart::GetTextureIndexForMesh(int meshIndex) const {
    switch (type) {
        case BikePartType::HandleBar:
        case BikePartType::Plastic:
        case BikePartType::Tires:
        case BikePartType::Wheels:
            return meshIndex;
        default:
            return 0;
    }
}

BikePart BikePart::LookIn(const ZarvoNet::Qrux::UserData::Equipment& equipment) const {
    const auto chosen = [this](const auto& choices, auto* (*find)(std::string_view)) {
        const auto choice = choices.find(id);
        return choice == choices.end() ? nullptr : find(choice->second);
    };
    BikePart look = *this;
    if (const ItemColor* color = chosen(equipment.overrideBikePartColor0, ItemColorManager::GetItemColor))
        look.baseDiffuseColor0 = color->color;
    if (const ItemColor* color = chosen(equipment.overrideBikePartColor1, ItemColorManager::GetItemColor))
        look.baseDiffuseColor1 = color->color;
    if (const BikePartDecal* decal =
            chosen(equipment.overrideBikePartDecal, BikePartManager::GetBikePartDecal))
        look.SetDecal(*decal);
    return look;
}

void BikePart::SetDecal(const BikePartDecal& decal) {
    decalDiffuse0 = decal.decalDiffuse0;
    decalDiffuse1 = decal.decalDiffuse1;
}

std::string BikePart::localizedRarityAndTier() const {
    return Text("Store/" + Engine::NameOf(rarity) + "_Tier",
                {{"COLOR", BikePartRarityTools::GetTextColor(rarity)}, {"TIER", std::to_string(tier)}});
}

std::string BikePart::localizedName() const {
    return Text("Store/Name_" + Engine::NameOf(type), {{"NAME", Text(localizationKey)}});
}

bool BikePart::operator==(const BikePart& other) const {
    const auto values = [](const BikePart& part) {
        return std::tie(part.id, part.speed, part.acceleration, part.traction, part.weight, part.handling,
                        part.holeshotDevice);
    };
    return values(*this) == values(other);
}

bool BikePart::CompareAscending(const BikePart& a, const BikePart& b) {
    return std::tie(a.tier, a.rarity) < std::tie(b.tier, b.rarity);
}

std::string BikePart::ToMenuBikeStats(int value) {
    return std::to_string(value);
}

std::string BikePart::ToMenuBikeStatComparison(int value) {
    return (value > 0 ? "+" : "") + std::to_string(value);
}

std::optional<BikePartType> BikePart::GetTypeFromString(std::string_view text) {
    const std::string word = StringExt::ToLower(text);
    if (word == "bar") return BikePartType::HandleBar;
    if (word == "tire") return BikePartType::Tires;
    if (word == "wheel") return BikePartType::Wheels;
    return StringExt::ToEnum<BikePartType>(text);
}

std::optional<BikePartRarity> BikePart::GetRarityFromString(std::string_view text) {
    return StringExt::ToEnum<BikePartRarity>(text);
}
