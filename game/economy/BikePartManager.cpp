#include "game/economy/BikePartManager.h"

#include "engine/core/PerRun.h"
#include "game/foundation/StringExt.h"

namespace BikePartManager {
namespace {

struct Catalogues {
    Catalogue<BikePart> parts;
    Catalogue<BikePartDecal> decals;
};
Engine::PerRun<Catalogues> loaded;

BikePartRarity ReadRarity(std::string_view text) {
    const std::string rarity = StringExt::ToLower(text);
    if (rarity.find("common") != rarity.npos) return BikePartRarity::Common;
    if (rarity.find("rare") != rarity.npos) return BikePartRarity::Rare;
    return rarity.find("epic") != rarity.npos ? BikePartRarity::Epic : BikePartRarity::Common;
}

// The name of a mesh, which the tables give with its most detailed level.
std::string ReadMesh(CSVReaderStreamingAssets& line) {
    constexpr std::string_view ending = "_lod0";
    std::string name = line.GetNextString();
    for (size_t at = name.find(ending); at != name.npos; at = name.find(ending))
        name.erase(at, ending.size());
    return name;
}

// `tier` is that of the line above; it also counts for a line that names none.
void ReadPart(CSVReaderStreamingAssets& line, BikePartType type, int& tier, Catalogues& all) {
    BikePart part{.tier = tier = line.GetNextInt(tier)};
    part.type = type;
    line.GetNextString();  // the designer's name
    part.rarity = ReadRarity(line.GetNextString());
    for (int* stat : {&part.speed, &part.acceleration, &part.traction, &part.weight, &part.handling})
        *stat = line.GetNextInt(0);
    part.id = all.parts.NewId(line.GetNextString());
    for (std::string& mesh : part.meshes) mesh = ReadMesh(line);
    // The table has each value of the one surface beside that of the other.
    for (auto& surface : part.surfaces) surface.baseDiffuse = line.GetNextString();
    for (auto& surface : part.surfaces) surface.baseColor = line.GetNextColor();
    for (auto& surface : part.surfaces) surface.decal = line.GetNextString();
    if (type == BikePartType::Tires || type == BikePartType::Wheels) part.SetDecal({});
    const float opacity = line.GetNextFloat(0);
    part.decalColor = line.GetNextColor().WithOpacity(opacity);
    part.dirtiness = line.GetNextFloat(0);
    for (auto& surface : part.surfaces) surface.roughness = line.GetNextString();
    for (auto& surface : part.surfaces) surface.roughnessFactor = line.GetNextFloat(0);
    for (auto& surface : part.surfaces) surface.normal = line.GetNextString();
    part.audioTag = line.GetNextString();
    part.holeshotDevice = line.GetNextBool();
    part.localizationKey = line.GetNextLocalizationKey();
    all.parts.Add(std::move(part));
}

void ReadDecal(CSVReaderStreamingAssets& line, Catalogues& all) {
    BikePartDecal decal{.tier = line.GetNextInt(0)};
    decal.brand = line.GetNextString();
    const std::string type = line.GetNextString();
    const auto knownType = BikePart::GetTypeFromString(type);
    if (!knownType) throw Engine::FormatError('"' + type + "\" is not a bike part");
    decal.type = *knownType;
    decal.name = line.GetNextString();
    decal.id = all.decals.NewId(line.GetNextString());
    for (std::string& texture : decal.textures) texture = line.GetNextString();
    decal.localizationKey = line.GetNextLocalizationKey();
    decal.brandTier = line.GetNextInt(0);
    all.decals.Add(std::move(decal));
}

}  // namespace

Engine::Promise<> Load(Engine::Component& listener) {
    Catalogues all;
    std::vector<DesignTable> tables;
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
    auto parts = allParts().Owned();
    std::erase_if(parts, [type](const BikePart* part) { return part->type != type; });
    return parts;
}

const BikePart* GetBikePartOfTypeAndTier(BikePartType type, int tier) {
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
