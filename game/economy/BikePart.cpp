/*
 * Loads what a part looks like, applies an owner's choices to it, and gives its texts and
 * comparisons. The loaders build a path from the names in the part and, for meshes, base textures
 * and normals, a second path to the first tier of the same type; LoadBikePartAsset tries them in
 * turn. LookIn works on a copy, so the part in the catalogue keeps its own look, and assets have
 * to be loaded from that copy to show the choices.
 */
#include "game/economy/BikePart.h"

#include "engine/data/Enum.h"
#include "engine/data/Localisation.h"
#include "engine/draw/Image.h"
#include "engine/draw/Model.h"
#include "game/economy/BikePartManager.h"
#include "game/economy/ItemColorManager.h"
#include "game/economy/records/Equipment.h"
#include "game/foundation/StringExt.h"
#include "game/services/AddressableAssetManager.h"

#include <tuple>

using Engine::Localisation::Text;

namespace {

// The first asset that there is, of its own and the one for its type.
template <class T>
Engine::Promise<std::shared_ptr<T>> LoadBikePartAsset(Engine::Component& listener, std::string path,
                                                      std::string fallbackPath) {
    // Runs twice at most: the exchange below moves the fallback into path and leaves an empty one
    // behind, which ends the loop. If path is empty from the start, the fallback is not tried
    // either.
    while (!path.empty()) {
        try {
            co_return co_await AddressableAssetManager::LoadAsset<T>(listener, "BikeParts/" + path);
        } catch (const Engine::Rejection&) {
            // A rejection stops here as a warning, so callers get a null pointer for an asset that
            // cannot be loaded.
            Engine::Log::Warning("Could not load BikePart Asset at \"BikeParts/" + path + "\".");
        }
        path = std::exchange(fallbackPath, "");
    }
    co_return nullptr;
}

// "engine_t1_mesh0_lod1". An ecu is too small to need one.
std::string FallbackOf(BikePartType type, const char* kind, size_t index, const char* ending = "",
                       const char* tier = "_t1_") {
    if (type == BikePartType::Ecu) return "";
    // Names in the files are the lower-case names of the types, except for the handle bar: the
    // normal texture of the rear tire falls back to "tires_t1_normal1".
    const std::string word =
        type == BikePartType::HandleBar ? "bar" : StringExt::ToLower(Engine::NameOf(type));
    return word + tier + kind + std::to_string(index) + ending;
}

}  // namespace

// A type with two surfaces needs two meshes here, because SurfaceOfMesh then takes the number of
// the mesh for that of the surface. With one surface the number of meshes is free, as for the
// three of a suspension.
size_t BikePart::numMeshes() const {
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

size_t BikePart::numSurfaces() const {
    switch (type) {
        case BikePartType::HandleBar:
        case BikePartType::Plastic:
        case BikePartType::Tires:
        case BikePartType::Wheels:
            return 2;
        default:
            return 1;
    }
}

// --- Assets

Engine::Promise<std::shared_ptr<Engine::Model>> BikePart::LoadMesh(Engine::Component& listener, size_t mesh,
                                                                   int lod) const {
    // Placeholders have one mesh for all levels of detail. The regular fallback knows two: for lod
    // 2 the part's own "_lod2" is tried first, then "_lod1" of the first tier.
    const std::string fallback = *useWonkyPlaceholderBikeMeshes
                                     ? FallbackOf(type, "mesh", mesh, "_default", "_")
                                     : FallbackOf(type, "mesh", mesh, lod == 0 ? "_lod0" : "_lod1");
    // The ending makes this path non-empty even for a mesh without a name, so such a mesh still
    // gets to its fallback.
    return LoadBikePartAsset<Engine::ModelShapes>(listener, meshes[mesh] + "_lod" + std::to_string(lod),
                                                  fallback)
        .Then([](const std::shared_ptr<Engine::ModelShapes>& shapes) {
            return std::shared_ptr<Engine::Model>(shapes);
        });
}

BikePart::TexturePromise BikePart::LoadBaseDiffuseTexture(Engine::Component& listener, size_t surface) const {
    return LoadBikePartAsset<Engine::Image>(listener, surfaces[surface].baseDiffuse,
                                            FallbackOf(type, "basediffuse", surface));
}

BikePart::TexturePromise BikePart::LoadDecalTexture(Engine::Component& listener, size_t surface) const {
    // No fallback: a part without a decal stays without one, and the promise gives null.
    return LoadBikePartAsset<Engine::Image>(listener, surfaces[surface].decal, "");
}

BikePart::TexturePromise BikePart::LoadRoughnessTexture(Engine::Component& listener, size_t surface) const {
    return LoadBikePartAsset<Engine::Image>(listener, surfaces[surface].roughness, "");
}

BikePart::TexturePromise BikePart::LoadNormalTexture(Engine::Component& listener, size_t surface) const {
    return LoadBikePartAsset<Engine::Image>(listener, surfaces[surface].normal,
                                            FallbackOf(type, "normal", surface));
}

// --- Looks

BikePart BikePart::LookIn(const ZarvoNet::Qrux::UserData::Equipment& equipment) const {
    // Looks up the choice for this part's id, then the item by the id chosen. Null when the
    // equipment holds no choice for the part, and then its own look stays.
    const auto chosen = [this](const auto& choices, auto* (*find)(std::string_view)) {
        const auto choice = choices.find(id);
        return choice == choices.end() ? nullptr : find(choice->second);
    };
    BikePart look = *this;
    if (const ItemColor* color = chosen(equipment.overrideBikePartColor0, ItemColorManager::GetItemColor))
        look.surfaces[0].baseColor = color->color;
    if (const ItemColor* color = chosen(equipment.overrideBikePartColor1, ItemColorManager::GetItemColor))
        look.surfaces[1].baseColor = color->color;
    // One decal replaces the textures of both surfaces, even where its own texture is empty.
    if (const BikePartDecal* decal =
            chosen(equipment.overrideBikePartDecal, BikePartManager::GetBikePartDecal))
        look.SetDecal(*decal);
    return look;
}

void BikePart::SetDecal(const BikePartDecal& decal) {
    // An empty decal clears both surfaces, which ReadPart uses for tires and wheels.
    for (size_t i = 0; i < surfaces.size(); ++i) surfaces[i].decal = decal.textures[i];
}

std::string BikePart::localizedRarityAndTier(const std::string& color) const {
    return Text("Store/" + Engine::NameOf(rarity) + "_Tier",
                {{"COLOR", color}, {"TIER", std::to_string(tier)}});
}

std::string BikePart::localizedName() const {
    return Text("Store/Name_" + Engine::NameOf(type), {{"NAME", Text(localizationKey)}});
}

bool BikePart::operator==(const BikePart& other) const {
    // The id counts too, so two parts with equal values but different ids differ. Tier and rarity
    // are not compared.
    const auto values = [](const BikePart& part) {
        return std::tie(part.id, part.speed, part.acceleration, part.traction, part.weight, part.handling,
                        part.holeshotDevice);
    };
    return values(*this) == values(other);
}

bool BikePart::CompareAscending(const BikePart& a, const BikePart& b) {
    // Rarity decides only within a tier: an epic part of tier 1 comes before a common one of tier
    // 2. Equal pairs give false both ways, as sorting needs.
    return std::tie(a.tier, a.rarity) < std::tie(b.tier, b.rarity);
}

std::string BikePart::ToMenuBikeStats(int value) {
    return std::to_string(value);
}

std::string BikePart::ToMenuBikeStatComparison(int value) {
    // A loss brings its own minus sign, and 0 stays "0".
    return (value > 0 ? "+" : "") + std::to_string(value);
}

std::optional<BikePartType> BikePart::GetTypeFromString(std::string_view text) {
    // The tables use these short or singular words, which are not names of the enum; the rest is
    // left to ToEnum.
    const std::string word = StringExt::ToLower(text);
    if (word == "bar") return BikePartType::HandleBar;
    if (word == "tire") return BikePartType::Tires;
    if (word == "wheel") return BikePartType::Wheels;
    return StringExt::ToEnum<BikePartType>(text);
}

std::optional<BikePartRarity> BikePart::GetRarityFromString(std::string_view text) {
    return StringExt::ToEnum<BikePartRarity>(text);
}
