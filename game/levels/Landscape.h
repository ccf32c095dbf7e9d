#pragma once

#include "engine/draw/Mesh.h"

#include <optional>
#include <vector>

class Level;

/// The land on both sides of a track. Near the track it follows every bump, farther away only the large ones.
///
/// The land is covered with tiles: meshes that lie flat, repeat along the track and have a relief of their
/// own. Depths are metres behind the middle of the track, negative towards the camera.
class Landscape {
public:
    explicit Landscape(const Level& level);

    /// The land without relief: its height, and how much it rises for each metre to the right and into the
    /// depth.
    struct Spot {
        float height, slopeX, slopeZ;
    };
    Spot At(float x, float depth) const;

    /// A mesh at a place as it is.
    static Engine::MeshData Move(const Engine::MeshData& mesh, const glm::mat4& place);
    /// A mesh at a place, bent with the land: each of its points is lifted by what lies below it.
    Engine::MeshData Bend(const Engine::MeshData& mesh, const glm::mat4& place) const;

    /// What throws the shadow of a piece of land: the parts where light that comes in a direction would leave
    /// the ground again, if it got through. Elsewhere nothing can lie in its shadow.
    static Engine::MeshData ShadowOf(const Engine::MeshData& land, const Engine::Vector3& light);

    /// Makes the relief of a tile count for the places that it covers. Its first part is the ground, all
    /// others water.
    void AddRelief(const Engine::MeshData& tile);
    /// How high the relief is at a place; none where there is water or no tile.
    std::optional<float> ReliefAt(float x, float depth) const;
    /// The same with the land below it.
    std::optional<float> HeightAt(float x, float depth) const;

private:
    double AreaUpTo(float x) const;

    /// A tile, ready to be asked for its height. The triangles of all its parts stand in the first.
    struct Relief {
        Engine::MeshData tile;
        Engine::Bounds box;
        size_t groundEnd;                           ///< where the corners of water begin
        std::vector<std::vector<uint32_t>> strips;  ///< triangles over each half metre

        size_t StripAt(float x) const { return static_cast<size_t>((x - box.min.x) * 2); }
    };

    const Level& level;
    std::vector<double> areas;  ///< under the track, from its start up to each height sample
    std::vector<Relief> reliefs;
};
