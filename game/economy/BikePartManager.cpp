/*
 * Reads the design tables of bike parts and decals into two catalogues and answers queries on
 * them. Load opens one table per type of part and one for the decals; each line goes through
 * ReadPart or ReadDecal into a local pair of catalogues, which replaces the shared one when all
 * tables are read. The queries return pointers and read that shared pair, so they need a finished
 * Load to find anything.
 */
#include "game/economy/BikePartManager.h"

#include "engine/core/PerRun.h"
#include "game/foundation/StringExt.h"

namespace BikePartManager {
namespace {

// Kept together so that one assignment in Load replaces parts and decals at once.
struct Catalogues {
    Catalogue<BikePart> parts;
    Catalogue<BikePartDecal> decals;
};
Engine::PerRun<Catalogues> loaded;

BikePartRarity ReadRarity(std::string_view text) {
    const std::string rarity = StringExt::ToLower(text);
    // Finds the word anywhere in the cell, in this order: "Super Rare" reads as Rare. An empty or
    // unknown cell counts as Common.
    if (rarity.find("common") != rarity.npos) return BikePartRarity::Common;
    if (rarity.find("rare") != rarity.npos) return BikePartRarity::Rare;
    return rarity.find("epic") != rarity.npos ? BikePartRarity::Epic : BikePartRarity::Common;
}

// A name without the ending of the most detailed mesh.
std::string WithoutDetail(std::string name) {
    constexpr std::string_view ending = "_lod0";
    // Removes each occurrence, so "engine_t1_mesh0_lod0" becomes "engine_t1_mesh0". LoadMesh
    // appends the ending for the level it wants and would otherwise ask for two endings.
    for (size_t at = name.find(ending); at != name.npos; at = name.find(ending))
        name.erase(at, ending.size());
    return name;
}

// `tier` is that of the line above; it also counts for a line that names none.
void ReadPart(CSVReaderStreamingAssets& line, BikePartType type, int& tier, Catalogues& all) {
    // Reads with the previous tier as the default and stores the result for the next line: cells
    // of 3, empty and 4 give tiers 3, 3 and 4.
    BikePart part{.tier = tier = line.At("Tier").GetNextInt(tier)};
    part.type = type;
    part.rarity = ReadRarity(line.At("Rarity").GetNextString());
    part.speed = line.At("Speed").GetNextInt(0);
    part.acceleration = line.At("Acceleration").GetNextInt(0);
    part.traction = line.At("Traction").GetNextInt(0);
    part.weight = line.At("Weight").GetNextInt(0);
    part.handling = line.At("Handling").GetNextInt(0);
    part.id = all.parts.NewId(line.At("Id").GetNextString());
    for (size_t i = 0; i < part.meshes.size(); ++i)
        part.meshes[i] = WithoutDetail(line.At("Mesh " + std::to_string(i)).GetNextString());
    // The columns end in the number of the surface, such as "Base 0" and "Base 1".
    for (size_t i = 0; i < part.surfaces.size(); ++i) {
        const std::string number = ' ' + std::to_string(i);
        part.surfaces[i] = {.baseDiffuse = line.At("Base" + number).GetNextString(),
                            .baseColor = line.At("Colour" + number).GetNextColor(),
                            .decal = line.At("Decal" + number).GetNextString(),
                            .roughness = line.At("Roughness" + number).GetNextString(),
                            .roughnessFactor = line.At("Roughness factor" + number).GetNextFloat(0),
                            .normal = line.At("Normal" + number).GetNextString()};
    }
    // Whatever the table names as decals for tires and wheels is dropped; theirs come from the
    // player's choice in LookIn.
    if (type == BikePartType::Tires || type == BikePartType::Wheels) part.SetDecal({});
    // The opacity has a column of its own, and without a value there the decal colour is fully
    // transparent.
    const float opacity = line.At("Decal alpha").GetNextFloat(0);
    part.decalColor = line.At("Decal colour").GetNextColor().WithOpacity(opacity);
    part.dirtiness = line.At("Mud").GetNextFloat(0);
    part.audioTag = line.At("Sound").GetNextString();
    part.holeshotDevice = line.At("Holeshot").GetNextBool();
    part.localizationKey = line.At("Text").GetNextLocalizationKey();
    all.parts.Add(std::move(part));
}

void ReadDecal(CSVReaderStreamingAssets& line, Catalogues& all) {
    BikePartDecal decal{.tier = line.At("Tier").GetNextInt(0)};
    decal.brand = line.At("Brand").GetNextString();
    const std::string type = line.At("Part").GetNextString();
    // Takes the same words as the tables use elsewhere, such as "bar" or "tire". A decal has no
    // default type, so an unknown word is an error.
    const auto knownType = BikePart::GetTypeFromString(type);
    if (!knownType) throw Engine::FormatError('"' + type + "\" is not a bike part");
    decal.type = *knownType;
    decal.name = line.At("Name").GetNextString();
    decal.id = all.decals.NewId(line.At("Id").GetNextString());
    decal.textures = {line.At("Texture 0").GetNextString(), line.At("Texture 1").GetNextString()};
    decal.localizationKey = line.At("Text").GetNextLocalizationKey();
    decal.brandTier = line.At("Grade").GetNextInt(0);
    all.decals.Add(std::move(decal));
}

}  // namespace

Engine::Promise<> Load(Engine::Component& listener) {
    // Filled aside: if reading fails, the await throws before the assignment, and what was loaded
    // earlier stays in place. The readers hold references to it, which is sound because it lives
    // until the await is over.
    Catalogues all;
    std::vector<DesignTable> tables;
    // Each reader has its own copy of the type and its own tier, which starts at 1, so no tier
    // carries over from one file to the next.
    for (const auto& [type, name] : fileNames())
        tables.push_back({name, 40, 2, [&all, type = type, tier = 1](CSVReaderStreamingAssets& line) mutable {
                              ReadPart(line, type, tier, all);
                          }});
    tables.push_back(
        {"Bike - Decals.csv", 9, 2, [&](CSVReaderStreamingAssets& line) { ReadDecal(line, all); }});
    co_await DesignTable::Read(listener, std::move(tables));
    *loaded = std::move(all);
}

const std::vector<std::pair<BikePartType, std::string>>& fileNames() {
    using enum BikePartType;
    // The file decides the type of its parts; no column of the table states it.
    static const std::vector<std::pair<BikePartType, std::string>> names{
        {HandleBar, "Bike Upgrades - Bar.csv"},   {Engine, "Bike Upgrades - Engine.csv"},
        {Ecu, "Bike Upgrades - ECU.csv"},         {Suspension, "Bike Upgrades - Suspension.csv"},
        {Exhaust, "Bike Upgrades - Exhaust.csv"}, {Plastic, "Bike Upgrades - Plastic.csv"},
        {Tires, "Bike Upgrades - Tires.csv"},     {Wheels, "Bike Upgrades - Wheel.csv"},
    };
    return names;
}

const Catalogue<BikePart>& allParts() {
    return loaded->parts;
}

const BikePart* GetBikePart(std::string_view id) {
    return loaded->parts.Find(id);
}

std::vector<const BikePart*> GetAllBikePartsOfType(BikePartType type) {
    return allParts().Where([type](const BikePart& part) { return part.type == type; });
}

std::vector<const BikePart*> GetAllOwnedBikeParts(BikePartType type) {
    // Ownership is settled by the catalogue first; the type only narrows that list.
    auto parts = allParts().Owned();
    std::erase_if(parts, [type](const BikePart* part) { return part->type != type; });
    return parts;
}

const BikePart* GetBikePartOfTypeAndTier(BikePartType type, int tier) {
    // Tires and wheels are found whatever tier is asked for: tier 5 gives the first tires in the
    // catalogue. For other types the tier must match, and null means that there is no such part.
    const bool fitsAll = type == BikePartType::Tires || type == BikePartType::Wheels;
    for (const BikePart& part : allParts())
        if (part.type == type && (fitsAll || part.tier == tier)) return &part;
    return nullptr;
}

const Catalogue<BikePartDecal>& allPartDecals() {
    return loaded->decals;
}

const BikePartDecal* GetBikePartDecal(std::string_view id) {
    return loaded->decals.Find(id);
}

}  // namespace BikePartManager
