/*
 * Turns an id into an Item by asking the catalogues of parts, colours, decals and garments, and
 * fills in its picture, tier and worth by the kind of thing found. The Item keeps a pointer to its
 * catalogue entry, and kind() and name() take their texts from whichever pointer is set. An id
 * that stands in no table still gives an Item, of type Unknown.
 */
#include "game/economy/Item.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using Engine::Localisation::Text;

namespace {

// The amount for each grade from 0 on, and the one for all others.
int ByGrade(int grade, std::initializer_list<int> amounts, int other) {
    const auto index = static_cast<size_t>(grade);  // a negative one lies behind the last, too
    // With {50, 150, 400}, grade 2 gives 400; 3 and -1 both give `other`, as -1 becomes the
    // largest size_t.
    return index < amounts.size() ? amounts.begin()[index] : other;
}

std::string SmallText(std::string_view term) {
    return "<size=-5>" + Text(term) + "</size>";
}

template <class Type>
std::string IconOf(Type type) {
    return "Icons/" + StringExt::ToLower(Engine::NameOf(type));
}

Item Describe(const BikePart& part) {
    // The texture for plastics is not called like its enumerator, hence the exception.
    return {.id = part.id,
            .type = Item::Type::BikePart,
            .picture = part.type == BikePartType::Plastic ? "Icons/plastics" : IconOf(part.type),
            .tier = part.tier,
            .worth = ByGrade(static_cast<int>(part.rarity), {50, 150, 400}, 0),
            .part = &part};
}

Item Describe(const BikePartDecal& decal) {
    return {.id = decal.id,
            .type = Item::Type::BikeDecal,
            .picture = Item::SignOf(decal.brand),
            .tier = decal.tier,
            .worth = ByGrade(decal.brandTier, {50, 50, 60, 70, 80}, 10),
            .decal = &decal};
}

Item Describe(const ItemColor& color) {
    // The tier stays 0, as colours are not tied to certain bikes.
    return {.id = color.id,
            .type = Item::Type::Color,
            .picture = "Things/paint",
            .worth = ByGrade(color.tier, {10, 100, 110, 120, 130}, 10),
            .color = &color};
}

Item Describe(const RiderGearDecal& garment) {
    return {.id = garment.id,
            .type = Item::Type::RiderGear,
            .picture = IconOf(garment.type),
            .worth = ByGrade(garment.brandTier, {10, 105, 115, 125, 135}, 10),
            .garment = &garment};
}

}  // namespace

std::string Item::kind() const {
    if (part) return part->localizedRarityAndTier();
    if (decal) return decal->localizedTierDecal();
    return color ? SmallText("Store/Color") : garment ? SmallText("Store/RiderGear") : "";
}

std::string Item::name() const {
    if (part) return part->localizedName();
    if (decal) return decal->localizedName();
    // Without a catalogue entry the id itself is looked up as the key of the text.
    return garment ? garment->localizedName() : Text(color ? color->localizationKey : id);
}

Item Item::Find(std::string_view id) {
    const std::vector<Item> found = FindAll(id);
    return found.empty() ? Item{.id = std::string(id), .picture = "Things/sticker", .worth = 10}
                         : found.front();
}

std::vector<Item> Item::FindAll(std::string_view id) {
    std::vector<Item> found;
    const auto add = [&](const auto* thing) {
        if (thing) found.push_back(Describe(*thing));
    };
    // The order matters when an id stands in several tables: Find takes the first, so a part wins
    // over a colour, a colour over a decal, and a decal over a garment.
    add(BikePartManager::GetBikePart(id));
    add(ItemColorManager::GetItemColor(id));
    add(BikePartManager::GetBikePartDecal(id));
    add(RiderGearManager::GetRiderGearDecal(id));
    return found;
}

std::string Item::SignOf(std::string_view brand) {
    std::string name = StringExt::ToLower(brand);
    // A brand called "Two Words" gets "Brands/two_words".
    std::ranges::replace(name, ' ', '_');
    return "Brands/" + name;
}
