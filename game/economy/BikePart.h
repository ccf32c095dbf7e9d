#pragma once

#include "engine/core/PerRun.h"
#include "engine/core/Promise.h"
#include "engine/math/Colour.h"
#include "game/economy/BikePartRarity.h"
#include "game/economy/BikePartType.h"

#include <array>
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

/// A part that bikes are made of, as the design tables have it.
struct BikePart {
    static constexpr int maxTier = 7;

    /// What a side of the part is painted with. Textures are named; an empty name stands for none.
    struct Surface {
        std::string baseDiffuse;
        Engine::Colour baseColor;
        std::string decal;  ///< tires and wheels have none of their own
        std::string roughness;
        float roughnessFactor = 0;  ///< where there is no texture of it
        std::string normal;
    };

    int tier = 1;
    BikePartRarity rarity{};
    BikePartType type{};
    std::array<std::string, 3> meshes;  ///< without the ending for the level of detail
    /// First the front one of tires and wheels, the bar and the plastic; then the rear one, or the plate with
    /// the number. Other parts have the first alone.
    std::array<Surface, 2> surfaces;
    Engine::Colour decalColor;
    float dirtiness = 0;
    std::string audioTag;  ///< of exhausts: "2stroke" sounds like one
    std::string localizationKey;
    std::string id;
    int speed = 0, acceleration = 0, traction = 0, weight = 0, handling = 0;  ///< add up over a bike
    bool holeshotDevice = false;

    size_t numMeshes() const;
    size_t numSurfaces() const;
    /// The surface that a mesh shows.
    size_t SurfaceOfMesh(size_t mesh) const { return numSurfaces() == 1 ? 0 : mesh; }

    /// For developers: what cannot be loaded looks for a placeholder such as "bar_mesh0_default" in place of
    /// the first part of its type, so that missing meshes are seen.
    static inline Engine::PerRun<bool> useWonkyPlaceholderBikeMeshes;

    // What the part looks like. Where the part names something that is not there, the first one of its type
    // stands in; none when there is nothing.
    Engine::Promise<std::shared_ptr<Engine::Model>> LoadMesh(Engine::Component& listener, size_t mesh,
                                                             int lod) const;
    using TexturePromise = Engine::Promise<std::shared_ptr<Engine::Image>>;
    TexturePromise LoadBaseDiffuseTexture(Engine::Component& listener, size_t surface) const;
    TexturePromise LoadDecalTexture(Engine::Component& listener, size_t surface) const;
    TexturePromise LoadRoughnessTexture(Engine::Component& listener, size_t surface) const;
    TexturePromise LoadNormalTexture(Engine::Component& listener, size_t surface) const;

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
