/*
 * Loads the garments and the gear sets and answers questions about them. A set does not name its
 * garments by id: it holds a brand and two colours for each type, and GetRiderGearSetDecal finds
 * the garment by brand and type. Ownership and earning go through that same step and then to the
 * wallet, garment by garment. Load has to finish before the lookups can find anything, and a new
 * Load replaces the catalogues that the references handed out here lead into.
 */
#include "game/economy/RiderGearManager.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/Service.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/Wallet.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using StringExt::ToLower;
using ZarvoNet::Qrux::Wallet;

namespace RiderGearManager {
namespace {

// Kept together so that garments and sets are replaced in one step.
struct Catalogues {
    Catalogue<RiderGearDecal> decals;
    Catalogue<RiderGearSet> sets;
};
Engine::PerRun<Catalogues> loaded;

void ReadDecal(CSVReaderStreamingAssets& line, Catalogue<RiderGearDecal>& decals) {
    RiderGearDecal decal{.brand = line.At("Brand").GetNextString()};
    const std::string type = line.At("Slot").GetNextString();
    const auto knownType = GetTypeFromString(type);
    // Also refuses "Set", which is in the enum but is no single garment.
    if (!knownType) throw Engine::FormatError('"' + type + "\" is not a garment");
    decal.type = *knownType;
    decal.name = line.At("Name").GetNextString();
    decal.id = decals.NewId(line.At("Id").GetNextString());
    decal.isPartOfSet = line.At("Part of a set").GetNextBool();
    decal.textureBase = line.At("Base").GetNextString();
    decal.textureMask = line.At("Mask").GetNextString();
    decal.localizationKey = line.At("Text").GetNextLocalizationKey();
    decal.brandTier = line.At("Grade").GetNextInt(0);
    decals.Add(std::move(decal));
}

void ReadSet(CSVReaderStreamingAssets& line, Catalogue<RiderGearSet>& sets) {
    RiderGearSet set{.name = line.At("Name").GetNextString()};
    set.id = sets.NewId(line.At("Id").GetNextString());
    set.isFallback = line.At("Fallback").GetNextBool();
    set.isBoss = line.At("Boss").GetNextBool();
    set.isStartup = line.At("Start").GetNextBool();
    set.isEquippable = line.At("Can be worn").GetNextBool();
    for (size_t i = 0; i < set.garments.size(); ++i) {
        // These names are references into the set, so the assignments below fill it directly.
        auto& [brand, color0, color1] = set.garments[i];
        // The column titles are made from the garment's name: the first round reads "Helmet
        // brand", "Helmet colour 0" and "Helmet colour 1". The array in the set must not be longer
        // than garments(), as one index serves both.
        const std::string garment(Engine::NameOf(garments()[i]));
        brand = line.At(garment + " brand").GetNextString();
        color0 = line.At(garment + " colour 0").GetNextString();
        color1 = line.At(garment + " colour 1").GetNextString();
    }
    sets.Add(std::move(set));
}

}  // namespace

const std::vector<RiderGearType>& garments() {
    using enum RiderGearType;
    // ReadSet pairs this order with the places in a set's array.
    static const std::vector<RiderGearType> all{Helmet, Goggles, Gloves, Jersey, Pants, Boots};
    return all;
}

Engine::Promise<> Load(Engine::Component& listener) {
    // The readers write here by reference while the coroutine waits. The shared catalogues change
    // only once both tables are read, so a failure in either leaves them as they were.
    Catalogues all;
    std::vector<DesignTable> tables{
        {"RiderGear - Decals.csv", 9, 2,
         [&](CSVReaderStreamingAssets& line) { ReadDecal(line, all.decals); }},
        {"RiderGear - Sets.csv", 25, 2, [&](CSVReaderStreamingAssets& line) { ReadSet(line, all.sets); }},
    };
    co_await DesignTable::Read(listener, std::move(tables));
    *loaded = std::move(all);
}

const Catalogue<RiderGearDecal>& allRiderGearDecals() {
    return loaded->decals;
}

const Catalogue<RiderGearSet>& allRiderGearSets() {
    return loaded->sets;
}

const RiderGearDecal* GetRiderGearDecal(std::string_view id) {
    return loaded->decals.Find(id);
}

const RiderGearSet* GetRiderGearSet(std::string_view id) {
    return loaded->sets.Find(id);
}

std::vector<const RiderGearSet*> GetAllRiderGearFallbackSets() {
    return loaded->sets.Where(&RiderGearSet::isFallback);
}

std::vector<const RiderGearSet*> GetAllRiderEquippableSets() {
    return loaded->sets.Where(&RiderGearSet::isEquippable);
}

std::vector<const RiderGearSet*> GetAllOwnedEquippableRiderGearSets() {
    return loaded->sets.Where([](const RiderGearSet& set) {
        // Each garment must both exist and be owned. A single brand that leads to no decal keeps
        // the set out of the list, whatever else the player has.
        return set.isEquippable && std::ranges::all_of(garments(), [&](RiderGearType type) {
                   const RiderGearDecal* decal = GetRiderGearSetDecal(set, type);
                   return decal && Engine::Service<Wallet>().OwnsItem(decal->id);
               });
    });
}

void EarnEquippableRiderGearSet(std::string_view id, const std::string& source) {
    const RiderGearSet* set = GetRiderGearSet(id);
    if (!set) return Engine::Log::Error("There is no gear set " + std::string(id));
    // Garments are earned one at a time; one that cannot be found is passed over, and the rest
    // still arrive.
    for (const RiderGearType type : garments())
        if (const RiderGearDecal* decal = GetRiderGearSetDecal(*set, type))
            Engine::Service<Wallet>().EarnItems(decal->id, 1, source);
}

// Goes from the set's brand to a decal id and from there to the decal. Callers must expect null,
// for a brand need not have a garment of each type.
const RiderGearDecal* GetRiderGearSetDecal(const RiderGearSet& set, RiderGearType type) {
    const RiderGearDecal* decal = GetRiderGearDecal(GetRiderGearDecalIdForBrand(set.GetBrand(type), type));
    if (!decal) Engine::Log::Info("No such key");
    return decal;
}

const ItemColor* GetRiderGearSetColor0(const RiderGearSet& set, RiderGearType type) {
    return ItemColorManager::GetItemColor(set.GetColor0(type));
}

const ItemColor* GetRiderGearSetColor1(const RiderGearSet& set, RiderGearType type) {
    return ItemColorManager::GetItemColor(set.GetColor1(type));
}

RiderGearSet::Garment GetOwnColors(RiderGearType type, const RiderGearDecal* decal) {
    // No decal counts as the default brand. The brand in the result is in lower case, as compared:
    // "Unbranded1" comes back as "unbranded1".
    const std::string brand = ToLower(decal ? decal->brand : RiderGearDecal::defaultBrand);
    // The first set with this brand on this type of garment lends its colours, so the order of the
    // sets matters. If none has it, the result is an empty garment.
    for (const RiderGearSet& set : allRiderGearSets())
        if (ToLower(set.GetBrand(type)) == brand) return {brand, set.GetColor0(type), set.GetColor1(type)};
    return {};
}

std::string GetRiderGearDecalIdForBrand(std::string_view brand, RiderGearType type) {
    // If several garments share brand and type, the first in the catalogue wins; case makes no
    // difference.
    for (const RiderGearDecal& decal : allRiderGearDecals())
        if (decal.type == type && ToLower(decal.brand) == ToLower(brand)) return decal.id;
    return "";
}

std::optional<RiderGearType> GetTypeFromString(std::string_view text) {
    const auto type = StringExt::ToEnum<RiderGearType>(text);
    // Text that fits no enumerator is already empty here. An empty optional never equals Set, so
    // it passes through unchanged.
    return type == RiderGearType::Set ? std::nullopt : type;
}

}  // namespace RiderGearManager
