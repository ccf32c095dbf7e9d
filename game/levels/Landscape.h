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

    /// A tile's mesh, bent so that it lies on the land with its left edge at an x.
    Engine::MeshData Bend(const Engine::MeshData& tile, float x) const;

    /// Makes the relief of a tile count for the places that it covers. Its first part is the ground, all
    /// others water.
    void AddRelief(const Engine::MeshData& tile);
    /// The height of the ground; none where there is water or no tile.
    std::optional<float> HeightAt(float x, float depth) const;

private:
    /// The land without relief: its height, and how much it rises for each metre to the right and into the
    /// depth.
    struct Spot {
        float height, slopeX, slopeZ;
    };
    Spot At(float x, float depth) const;
    double AreaUpTo(float x) const;

    /// A tile, ready to be asked for its height. The triangles of all its parts stand in the first.
    struct Relief {
        Engine::MeshData tile;
        Engine::Bounds box;
        size_t groundEnd;  ///< where the corners of water begin
        std::vector<std::vector<uint32_t>>
            strips;  ///< the triangles that reach into each strip of half a metre

        size_t StripAt(float x) const { return static_cast<size_t>((x - box.min.x) * 2); }
    };

    const Level& level;
    std::vector<double> areas;  ///< under the track, from its start up to each height sample
    std::vector<Relief> reliefs;
};
