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
    while (!path.empty()) {
        try {
            co_return co_await AddressableAssetManager::LoadAsset<T>(listener, "BikeParts/" + path);
        } catch (const Engine::Rejection&) {
            Engine::Log::Warning("Could not load BikePart Asset at \"BikeParts/" + path + "\".");
        }
        path = std::exchange(fallbackPath, "");
    }
    co_return nullptr;
}

// "engine_t1_mesh0_lod1". An ecu is too small to need one.
std::string FallbackOf(BikePartType type, const char* kind, int index, const char* ending = "",
                       const char* tier = "_t1_") {
    if (type == BikePartType::Ecu) return "";
    const std::string word =
        type == BikePartType::HandleBar ? "bar" : StringExt::ToLower(Engine::NameOf(type));
    return word + tier + kind + std::to_string(index) + ending;
}

}  // namespace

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

// --- Assets

Engine::Promise<std::shared_ptr<Engine::Model>> BikePart::LoadMesh(Engine::Component& listener, int index,
                                                                   int lod) const {
    const std::string name = index == 0 ? mesh0 : index == 1 ? mesh1 : index == 2 ? mesh2 : "";
    const std::string fallback = useWonkyPlaceholderBikeMeshes
                                     ? FallbackOf(type, "mesh", index, "_default", "_")
                                     : FallbackOf(type, "mesh", index, lod == 0 ? "_lod0" : "_lod1");
    return LoadBikePartAsset<Engine::ModelShapes>(listener, name + "_lod" + std::to_string(lod), fallback)
        .Then([](const std::shared_ptr<Engine::ModelShapes>& shapes) {
            return std::shared_ptr<Engine::Model>(shapes);
        });
}

BikePart::TexturePromise BikePart::LoadBaseDiffuseTexture(Engine::Component& listener, int index) const {
    return LoadBikePartAsset<Engine::Image>(listener, index == 0 ? baseDiffuse0 : baseDiffuse1,
                                            FallbackOf(type, "basediffuse", index));
}

BikePart::TexturePromise BikePart::LoadDecalDiffuseTexture(Engine::Component& listener, int index) const {
    return LoadBikePartAsset<Engine::Image>(listener, index == 0 ? decalDiffuse0 : decalDiffuse1, "");
}

BikePart::TexturePromise BikePart::LoadRoughnessTexture(Engine::Component& listener, int index) const {
    return LoadBikePartAsset<Engine::Image>(listener, index == 0 ? roughness0 : roughness1, "");
}

BikePart::TexturePromise BikePart::LoadNormalTexture(Engine::Component& listener, int index) const {
    return LoadBikePartAsset<Engine::Image>(listener, index == 0 ? normal0 : normal1,
                                            FallbackOf(type, "normal", index));
}

// --- Looks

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

std::string BikePart::localizedRarityAndTier(const std::string& color) const {
    return Text("Store/" + Engine::NameOf(rarity) + "_Tier",
                {{"COLOR", color}, {"TIER", std::to_string(tier)}});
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
