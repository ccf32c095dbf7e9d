#include "game/economy/StoreManager.h"

#include "engine/data/Localisation.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/StringExt.h"

using Engine::Localisation::Text;

namespace StoreManager {

ItemType GetItemType(std::string_view itemKey) {
    const std::string id = StringExt::ToLower(StringExt::Trim(itemKey));
    if (BikePartManager::GetBikePart(id)) return ItemType::BikePart;
    if (ItemColorManager::GetItemColor(id)) return ItemType::Color;
    if (BikePartManager::GetBikePartDecal(id)) return ItemType::BikeDecal;
    return RiderGearManager::GetRiderGearDecal(id) ? ItemType::RiderGear : ItemType::Unknown;
}

std::string GetItemNameLocalized(std::string_view itemKey) {
    std::string name;
    if (const BikePart* part = BikePartManager::GetBikePart(itemKey))
        name = part->localizedName();
    else if (const ItemColor* color = ItemColorManager::GetItemColor(itemKey))
        name = Text(color->localizationKey);
    else if (const BikePartDecal* decal = BikePartManager::GetBikePartDecal(itemKey))
        name = decal->localizedName();
    else if (const RiderGearDecal* gear = RiderGearManager::GetRiderGearDecal(itemKey))
        name = gear->localizedName();
    else
        name = Text(itemKey);
    return name.empty() ? std::string(itemKey) : name;
}

std::string GetItemNameAndPrefixLocalized(std::string_view itemKey) {
    std::string prefix;
    if (const BikePart* part = BikePartManager::GetBikePart(itemKey))
        prefix = part->localizedRarityAndTier() + '\n';
    else if (ItemColorManager::GetItemColor(itemKey))
        prefix = "<size=-5>Bike & Gear color</size>\n";
    else if (const BikePartDecal* decal = BikePartManager::GetBikePartDecal(itemKey))
        prefix = decal->localizedTierDecal() + '\n';
    else if (RiderGearManager::GetRiderGearDecal(itemKey))
        prefix = "<size=-5>Rider gear</size>\n";
    return prefix + GetItemNameLocalized(itemKey);
}

}  // namespace StoreManager
