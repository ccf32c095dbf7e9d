#pragma once

#include "engine/core/Promise.h"
#include "engine/math/Colour.h"
#include "game/economy/BikePartRarity.h"
#include "game/economy/BikePartType.h"

#include <optional>
#include <string>
#include <string_view>

namespace Engine {
class Image;
class Model;
}  // namespace Engine
struct BikePartDecal;
namespace ZarvoNet::Qrux::UserData {
struct Equipment;
}

/// A part that bikes are made of, as the design tables have it. Where a part has two surfaces, 0 is the front
/// one of tires and wheels, the bar and the plastic; 1 is the rear one or the plate with the number.
struct BikePart {
    static constexpr int maxTier = 7;

    int tier = 1;
    BikePartRarity rarity{};
    BikePartType type{};
    std::string mesh0, mesh1, mesh2;  ///< without the ending for the level of detail
    std::string baseDiffuse0, baseDiffuse1;
    Engine::Colour baseDiffuseColor0, baseDiffuseColor1;
    std::string decalDiffuse0, decalDiffuse1;  ///< tires and wheels have none of their own
    Engine::Colour decalDiffuseColor;
    float dirtiness = 0;
    std::string roughness0, roughness1;
    float roughnessFactor0 = 0, roughnessFactor1 = 0;
    std::string normal0, normal1;
    std::string audioTag;  ///< of exhausts: "2stroke" sounds like one
    std::string localizationKey;
    std::string id;
    int speed = 0, acceleration = 0, traction = 0, weight = 0, handling = 0;  ///< add up over a bike
    bool holeshotDevice = false;

    int numMeshes() const;
    /// The surface that a mesh shows.
    int GetTextureIndexForMesh(int meshIndex) const;
    const Engine::Colour& GetBaseDiffuseColor(int index) const {
        return index == 0 ? baseDiffuseColor0 : baseDiffuseColor1;
    }

    /// For developers: what cannot be loaded looks for a placeholder such as "bar_mesh0_default" in place of
    /// the first part of its type, so that missing meshes are seen.
    static inline bool useWonkyPlaceholderBikeMeshes = false;

    // What the part looks like. Where the part names something that is not there, the first one of its type
    // stands in; none when there is nothing.
    Engine::Promise<std::shared_ptr<Engine::Model>> LoadMesh(Engine::Component& listener, int index,
                                                             int lod) const;
    using TexturePromise = Engine::Promise<std::shared_ptr<Engine::Image>>;
    TexturePromise LoadBaseDiffuseTexture(Engine::Component& listener, int index) const;
    TexturePromise LoadDecalDiffuseTexture(Engine::Component& listener, int index) const;
    TexturePromise LoadRoughnessTexture(Engine::Component& listener, int index) const;
    TexturePromise LoadNormalTexture(Engine::Component& listener, int index) const;

    /// The part as the owner of this equipment shows it: with the colours and the decal that he chose for it.
    BikePart LookIn(const ZarvoNet::Qrux::UserData::Equipment& equipment) const;
    void SetDecal(const BikePartDecal& decal);

    std::string localizedRarityAndTier() const {
        return localizedRarityAndTier(BikePartRarityTools::GetTextColor(rarity));
    }
    /// The same with the rarity in another colour.
    std::string localizedRarityAndTier(const std::string& color) const;
    std::string localizedName() const;

    /// Whether both ride alike and are called the same; looks do not count.
    bool operator==(const BikePart& other) const;
    /// Whether a stands before b where parts are sorted by tier, then by rarity.
    static bool CompareAscending(const BikePart& a, const BikePart& b);

    static std::string ToMenuBikeStats(int value);
    /// With a sign when it is a gain: "+12".
    static std::string ToMenuBikeStatComparison(int value);

    // As the design tables write them, in any case.
    static std::optional<BikePartType> GetTypeFromString(std::string_view text);
    static std::optional<BikePartRarity> GetRarityFromString(std::string_view text);
};
