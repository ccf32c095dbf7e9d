/*
 * Works out what a rider wears and a bike is built of, from maps of ids that are looked up in the
 * catalogues at each question. Find does this for garments, colours, decals and parts, so an id
 * that is missing and one that is unknown give the same answer: none. The validity checks look at
 * which keys are present, not at the ids behind them; that is why the code that dresses a rider
 * writes an empty id instead of leaving a garment out. New bikes go through Assemble, which leaves
 * out a type without a part.
 */
#include "game/economy/records/Equipment.h"

#include "engine/data/Enum.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/RiderGearManager.h"
#include "game/foundation/ListExt.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {

// The variable exists for its initialiser, which registers the record before main begins.
[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Equipment>();

namespace {

constexpr const char* basicColor = "rough_sand";

const std::vector<BikePartType>& partTypes() {
    return Engine::ValuesOf<BikePartType>();
}

/// What a catalogue knows of the id under a key; none without one.
template <class Map, class Item>
const Item* Find(const Map& ids, const typename Map::Lookup& key,
                 const Item* (*catalogue)(std::string_view)) {
    // Map and Item are deduced from the map and the catalogue function; the key merely converts to
    // the map's Lookup type. The result belongs to the catalogue, not to the caller.
    const auto found = ids.find(key);
    return found == ids.end() ? nullptr : catalogue(found->second);
}

bool HasAllGarments(const Equipment::Rider::Garments& worn) {
    return std::ranges::all_of(RiderGearManager::garments(),
                               [&](RiderGearType type) { return worn.contains(type); });
}

Equipment::Bike Assemble(const std::function<const BikePart*(BikePartType)>& choose) {
    Equipment::Bike bike;
    // A type for which choose finds nothing gets no entry at all, and hasValidBike then says no.
    for (const BikePartType type : partTypes())
        if (const BikePart* part = choose(type)) bike.bikePartsIds[type] = part->id;
    return bike;
}

}  // namespace

// --- The rider

const ItemColor* Equipment::Rider::GetRiderGearColor0(RiderGearType type) const {
    return Find(riderGearColor0, type, ItemColorManager::GetItemColor);
}

const ItemColor* Equipment::Rider::GetRiderGearColor1(RiderGearType type) const {
    return Find(riderGearColor1, type, ItemColorManager::GetItemColor);
}

const RiderGearDecal* Equipment::Rider::GetRiderGearDecal(RiderGearType type) const {
    return Find(riderGearDecal, type, RiderGearManager::GetRiderGearDecal);
}

RiderGearDecal Equipment::Rider::GetDefaultDecal(RiderGearType type) {
    RiderGearDecal decal{.type = type};
    // A whole set is no single garment, so its decal keeps only the type and names no textures.
    if (type != RiderGearType::Set) {
        const std::string texture = RiderGearDecal::defaultBrand + ('_' + Engine::NameOf(type));
        decal.textureBase = texture + "_Base";
        decal.textureMask = texture + "_Mask";
    }
    return decal;
}

void Equipment::Rider::SetRiderGearDecal(RiderGearType type, std::string_view decalId) {
    const RiderGearDecal* decal = RiderGearManager::GetRiderGearDecal(decalId);
    // Leaves before anything is changed, so an unknown id keeps both the old decal and its
    // colours.
    if (!decal) return;
    // It comes in its own colours, unless the player has chosen others for that place.
    const auto before = RiderGearManager::GetOwnColors(type, GetRiderGearDecal(type));
    // The old decal's colours must be read before riderGearDecal is overwritten below, as they
    // tell whether the player made a choice of his own.
    const auto now = RiderGearManager::GetOwnColors(type, decal);
    const auto change = [type](Garments& colors, const std::string& old, const std::string& own) {
        // A colour that equals the old decal's own counts as not chosen. If the old decal came in
        // red and the garment is red, it takes the new decal's colour; if the garment is blue, it
        // stays blue. A garment without a colour entry gets none here.
        if (colors.contains(type) && colors[type] == old) colors[type] = own;
    };
    change(riderGearColor0, before.color0, now.color0);
    change(riderGearColor1, before.color1, now.color1);
    riderGearDecal[type] = decalId;
}

void Equipment::Rider::SetFromRiderGearSet(const RiderGearSet& set) {
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* decal = RiderGearManager::GetRiderGearSetDecal(set, type);
        riderGearColor0[type] = set.GetColor0(type);
        riderGearColor1[type] = set.GetColor1(type);
        // The empty id keeps the key in the map, so hasValidRider still finds every garment when
        // the set has no decal for one.
        riderGearDecal[type] = decal ? decal->id : "";
    }
}

void Equipment::Rider::SetRandom() {
    // The condition lets everything through; the call only turns the catalogue into a list from
    // which RandomEntry can draw.
    const auto colors = ItemColorManager::allColors().Where([](const ItemColor&) { return true; });
    for (const RiderGearType type : RiderGearManager::garments()) {
        const auto decals = RiderGearManager::allRiderGearDecals().Where(
            [&](const RiderGearDecal& decal) { return decal.type == type; });
        riderGearColor0[type] = colors.empty() ? "" : ListExt::RandomEntry(colors)->id;
        // Drawn apart from the first colour, so both may be the same.
        riderGearColor1[type] = colors.empty() ? "" : ListExt::RandomEntry(colors)->id;
        riderGearDecal[type] = decals.empty() ? "" : ListExt::RandomEntry(decals)->id;
    }
}

// Copies the look and leaves the rider dressed as he is. None of the four methods for putting
// aside and taking again touches isUsingGearSet; that is left to the caller.
void Equipment::Rider::StashRiderGearMixed() {
    riderGearMixedColor0Stached = riderGearColor0;
    riderGearMixedColor1Stached = riderGearColor1;
    riderGearMixedDecalStached = riderGearDecal;
}

void Equipment::Rider::ApplyStashedRiderGearMixed() {
    // The decals stand for all three maps, which are put aside together. Without this check a
    // rider who has put nothing aside would lose every garment.
    if (riderGearMixedDecalStached.empty()) return;  // nothing was put aside
    riderGearColor0 = riderGearMixedColor0Stached;
    riderGearColor1 = riderGearMixedColor1Stached;
    riderGearDecal = riderGearMixedDecalStached;
}

void Equipment::Rider::StashRiderGearSet() {
    // Only decals are put aside for a set, so taking them again leaves the present colours as they
    // are.
    riderGearSetDecalStashed = riderGearDecal;
}

void Equipment::Rider::ApplyStashedRiderGearSet() {
    if (!riderGearSetDecalStashed.empty()) riderGearDecal = riderGearSetDecalStashed;
}

Equipment::Rider Equipment::Rider::CreateBasic() {
    Rider rider;
    const RiderGearSet* set = RiderGearManager::GetRiderGearSet(RiderGearSet::defaultId);
    // The colours come from the default set, or are the basic colour without one, while the decals
    // worn are the default brand's. The set's own decals go into the stash. As both decal maps get
    // an entry for every garment, the new rider passes hasValidRiderAndGearSet.
    for (const RiderGearType type : RiderGearManager::garments()) {
        const RiderGearDecal* setDecal = set ? RiderGearManager::GetRiderGearSetDecal(*set, type) : nullptr;
        rider.riderGearColor0[type] = set ? set->GetColor0(type) : basicColor;
        rider.riderGearColor1[type] = set ? set->GetColor1(type) : basicColor;
        rider.riderGearDecal[type] =
            RiderGearManager::GetRiderGearDecalIdForBrand(RiderGearDecal::defaultBrand, type);
        rider.riderGearSetDecalStashed[type] = setDecal ? setDecal->id : "";
    }
    return rider;
}

bool Equipment::Rider::operator==(const Rider& other) const {
    return isMale == other.isMale &&
           std::ranges::all_of(RiderGearManager::garments(), [&](RiderGearType type) {
               // Compares what the catalogues return, not the ids: an empty id, an unknown one and
               // a missing entry are all equal. What was put aside and isUsingGearSet do not
               // count.
               return GetRiderGearColor0(type) == other.GetRiderGearColor0(type) &&
                      GetRiderGearColor1(type) == other.GetRiderGearColor1(type) &&
                      GetRiderGearDecal(type) == other.GetRiderGearDecal(type);
           });
}

// --- The bike

Equipment::Bike::Stats Equipment::Bike::stats() const {
    Stats sum;
    for (const auto& [type, id] : bikePartsIds) {
        const BikePart* part = BikePartManager::GetBikePart(id);
        if (!part) continue;
        sum.speed += part->speed;
        sum.acceleration += part->acceleration;
        sum.traction += part->traction;
        sum.weight += part->weight;
        sum.handling += part->handling;
        // One part with the device is enough for the whole bike.
        sum.holeshotDevice |= part->holeshotDevice;
    }
    return sum;
}

int Equipment::Bike::tier() const {
    int sum = 0, count = 0;
    for (const auto& [type, id] : bikePartsIds) {
        const BikePart* part = BikePartManager::GetBikePart(id);
        if (!part) continue;
        sum += part->tier;
        ++count;
    }
    // Unknown parts count neither in the sum nor in the divisor. Tiers 1, 2 and 2 give 5 / 3,
    // which is 1.
    return count == 0 ? 1 : sum / count;
}

const BikePart* Equipment::Bike::GetPart(BikePartType type) const {
    if (const BikePart* part = Find(bikePartsIds, type, BikePartManager::GetBikePart)) return part;
    const auto all = BikePartManager::GetAllBikePartsOfType(type);
    if (all.empty()) return nullptr;
    // The substitute is only returned, not put on the bike, so the warning comes again with each
    // call until a known part is equipped.
    Engine::Log::Warning("The bike has no known part for " + Engine::NameOf(type));
    return all.front();
}

Equipment::Bike Equipment::Bike::CreateRandom(int tier, bool commonPartsOnly) {
    return Assemble([&](BikePartType type) {
        const auto fitting = BikePartManager::allParts().Where([&](const BikePart& part) {
            return part.type == type && part.tier == tier &&
                   (!commonPartsOnly || part.rarity == BikePartRarity::Common);
        });
        // When nothing fits, type and tier alone decide and the wish for common parts is dropped.
        // If that finds nothing either, Assemble leaves the type out.
        return fitting.empty() ? BikePartManager::GetBikePartOfTypeAndTier(type, tier)
                               : ListExt::RandomEntry(fitting);
    });
}

Equipment::Bike Equipment::Bike::CreateWithRarity(BikePartRarity rarity, int tier) {
    return Assemble([&](BikePartType type) {
        const auto fitting = BikePartManager::allParts().Where([&](const BikePart& part) {
            return part.type == type && part.tier == tier && part.rarity == rarity;
        });
        // Takes the first match in the catalogue's order instead of a random one, so the same
        // catalogue gives every new player the same bike through CreateBasic.
        return fitting.empty() ? BikePartManager::GetBikePartOfTypeAndTier(type, tier) : fitting.front();
    });
}

bool Equipment::Bike::operator==(const Bike& other) const {
    // The sizes must agree first, because the loop goes only over this bike's parts and would not
    // notice further ones on the other. Unlike the rider's, this comparison is of the ids
    // themselves.
    return bikePartsIds.size() == other.bikePartsIds.size() &&
           std::ranges::all_of(bikePartsIds, [&](const auto& part) {
               const auto found = other.bikePartsIds.find(part.first);
               return found != other.bikePartsIds.end() && found->second == part.second;
           });
}

// --- Both

const ItemColor* Equipment::GetOverrideBikePartColor0(std::string_view bikePartId) const {
    return Find(overrideBikePartColor0, bikePartId, ItemColorManager::GetItemColor);
}

const ItemColor* Equipment::GetOverrideBikePartColor1(std::string_view bikePartId) const {
    return Find(overrideBikePartColor1, bikePartId, ItemColorManager::GetItemColor);
}

const BikePartDecal* Equipment::GetOverrideBikePartDecal(std::string_view bikePartId) const {
    return Find(overrideBikePartDecal, bikePartId, BikePartManager::GetBikePartDecal);
}

void Equipment::SetToDefaultDecals() {
    // Only the equipped parts lose their chosen decal. Choices for other parts stay, and so do all
    // chosen colours.
    for (const auto& [type, id] : bike.bikePartsIds) overrideBikePartDecal.erase(id);
    if (hasValidRider()) {
        // Clears the ids but keeps the keys; erasing them would make the rider invalid. His
        // colours stay too.
        for (auto& [type, decal] : rider.riderGearDecal) decal.clear();
        return;
    }
    // A rider whose garments are incomplete is dressed anew, from a random fallback set or,
    // without any, as a new player.
    const auto sets = RiderGearManager::GetAllRiderGearFallbackSets();
    if (sets.empty())
        rider = Rider::CreateBasic();
    else
        rider.SetFromRiderGearSet(*ListExt::RandomEntry(sets));
}

bool Equipment::EquipBikePart(const BikePart& part) {
    // Adds an empty id when the bike has no part of this type yet, which the assignment below then
    // fills.
    std::string& id = bike.bikePartsIds[part.type];
    if (id == part.id) return false;
    id = part.id;
    return true;
}

void Equipment::EquipBikeParts(const Bike& other) {
    // Types that the other bike lacks keep their present part.
    for (const auto& [type, id] : other.bikePartsIds) bike.bikePartsIds[type] = id;
}

bool Equipment::hasValidBike() const {
    // Each type can be a key only once, so the count is enough. Whether the catalogue knows the
    // ids is not asked.
    return bike.bikePartsIds.size() == partTypes().size();
}

bool Equipment::hasValidRider() const {
    // Equal size together with every garment present means that there is no other key, such as one
    // for a whole set.
    return rider.riderGearDecal.size() == RiderGearManager::garments().size() &&
           HasAllGarments(rider.riderGearDecal);
}

bool Equipment::hasValidRiderAndGearSet() const {
    return hasValidRider() && HasAllGarments(rider.riderGearSetDecalStashed);
}

Equipment Equipment::ForRacer() const {
    Equipment copy = *this;
    // The fields not named here get their defaults: empty stashes and isUsingGearSet false. The
    // copy still equals the original, since the comparison ignores these, but it does not pass
    // hasValidRiderAndGearSet.
    copy.rider = {.riderGearColor0 = rider.riderGearColor0,
                  .riderGearColor1 = rider.riderGearColor1,
                  .riderGearDecal = rider.riderGearDecal,
                  .isMale = rider.isMale};
    return copy;
}

bool Equipment::operator==(const Equipment& other) const {
    // The bikes are compared before the looks of their parts, so the ids taken from this bike are
    // also those of the other. Choices for parts that are not equipped make no difference.
    return rider == other.rider && bike == other.bike &&
           std::ranges::all_of(bike.bikePartsIds, [&](const auto& part) {
               return GetOverrideBikePartColor0(part.second) ==
                          other.GetOverrideBikePartColor0(part.second) &&
                      GetOverrideBikePartColor1(part.second) ==
                          other.GetOverrideBikePartColor1(part.second) &&
                      GetOverrideBikePartDecal(part.second) == other.GetOverrideBikePartDecal(part.second);
           });
}

}  // namespace ZarvoNet::Qrux::UserData
