/*
 * Derives the land beside a track from the level's height samples, by averaging them over a
 * stretch that widens with the depth. The constructor sums the area under the track once, and At
 * takes its averages from differences of these sums, so a level with new heights needs a new
 * Landscape. Bend lifts meshes by what At returns, and HeightAt adds the same height to the relief
 * of the tiles. Tiles must have gone through AddRelief before ReliefAt or HeightAt can find them.
 * ShadowOf stands apart and works on finished land alone.
 */
#include "game/levels/Landscape.h"

#include "engine/math/Scalar.h"
#include "game/levels/Level.h"

#include <algorithm>
#include <cmath>
#include <limits>

using namespace Engine;

namespace {

constexpr float trackEdge = 2.2f;  // depth up to which the land is as high as the track
// At a depth of 12.2 the average reaches (12.2 - 2.2) * 1.3 = 13 metres to either side.
constexpr float smoothing = 1.3f;  // metres of track to either side that count for each metre behind the edge

// Calls a function with the indices of the corners of each triangle.
template <class Function>
void ForEachTriangle(const MeshData& mesh, Function function) {
    for (const auto& part : mesh.parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3) function(&part[i]);
}

/// A piece of land as the sun sees it, in cells. A triangle is named by the indices of its corners.
class SunView {
public:
    SunView(const MeshData& land, const Vector3& light) {
        // Both axes are at right angles to the light, so points on one ray fall on one spot. Light
        // along z would leave no direction for side.
        const Vector3 side = Normalize(glm::cross(light, Vector3(0, 0, 1))), top = glm::cross(side, light);
        for (const Vector3& place : land.positions) {
            spots.emplace_back(glm::dot(place, side), glm::dot(place, top));
            lowest = glm::min(lowest, spots.back());
            highest = glm::max(highest, spots.back());
        }
        const auto areaOf = [](const Vector2& box) { return box.x * box.y; };
        // Estimates the cells that will be looked at: the whole view once, and the box of each
        // triangle. Up to 250,000 square metres the finest cell will do; 1,000,000 give cells of
        // half a metre.
        float area = areaOf(highest - lowest);
        ForEachTriangle(land, [&](const uint32_t* corners) {
            const auto [from, to] = BoxOf(corners);
            area += areaOf(to - from);
        });
        cell = std::max(finestCell, std::sqrt(area / mostCells));
        // FindCell moves indices up by one and Shade looks one cell farther, so they run from 0 to
        // the last cell's number plus 2. Fewer than 3 extra cells would let Shade write outside
        // the grid.
        size = glm::ivec2((highest - lowest) / cell) + 3;  // with an edge around them
        isShaded.resize(static_cast<size_t>(size.x) * static_cast<size_t>(size.y));
    }

    /// Darkens the cells that a triangle may touch, and those around them: shadows have soft edges.
    void Shade(const uint32_t* corners) {
        FindCell(corners, 1, [&](size_t found) {
            isShaded[found] = true;
            // Going on after each cell makes FindCell visit the whole box.
            return false;
        });
    }
    /// Whether a triangle may touch a dark cell.
    bool IsShaded(const uint32_t* corners) const {
        return FindCell(corners, 0, [&](size_t found) { return isShaded[found]; });
    }

private:
    static constexpr float finestCell = 0.25f;  // metres
    static constexpr float mostCells = 4e6f;    // to look at; cliffs have coarser ones

    std::pair<Vector2, Vector2> BoxOf(const uint32_t* corners) const {
        const Vector2 &a = spots[corners[0]], &b = spots[corners[1]], &c = spots[corners[2]];
        return {glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c))};
    }
    // Calls a function with each cell of the triangle's box, until it returns true.
    template <class Function>
    bool FindCell(const uint32_t* corners, int margin, Function function) const {
        const auto [low, high] = BoxOf(corners);
        const glm::ivec2 from = glm::ivec2((low - lowest) / cell) + 1 - margin;
        const glm::ivec2 to = glm::ivec2((high - lowest) / cell) + 1 + margin;
        for (int y = from.y; y <= to.y; ++y)
            for (int x = from.x; x <= to.x; ++x)
                if (function(static_cast<size_t>(y * size.x + x))) return true;
        return false;
    }

    std::vector<Vector2> spots;  // of the land's points
    // highest starts from lowest, so it must be declared after it.
    Vector2 lowest{std::numeric_limits<float>::max()}, highest{-lowest};
    float cell = finestCell;
    glm::ivec2 size{0};
    std::vector<bool> isShaded;
};

}  // namespace

Landscape::Landscape(const Level& ground) : level(ground), areas{0} {
    const std::vector<float>& heights = level.heightData();
    // Adds one trapezoid for each pair of samples, so areas has as many entries as there are
    // heights. Doubles keep the small differences between large sums exact enough for At.
    for (size_t i = 1; i < heights.size(); ++i)
        areas.push_back(areas.back() + static_cast<double>(heights[i - 1] + heights[i]) / 2 *
                                           static_cast<double>(Level::vertexSpacing));
}

double Landscape::AreaUpTo(float x) const {
    const float end = static_cast<float>(areas.size() - 1) * Level::vertexSpacing;
    // Before the start and behind the end the ground goes on level. The area before the start is
    // negative, so differences stay right: with a first height of 2, the stretch from -3 to 0
    // gives 0 - (-6) = 6.
    if (x <= 0) return static_cast<double>(level.heightData().front() * x);
    if (x >= end) return areas.back() + static_cast<double>(level.heightData().back() * (x - end));
    const auto i = static_cast<size_t>(x / Level::vertexSpacing);
    const float start = static_cast<float>(i) * Level::vertexSpacing;
    // The whole trapezoids up to sample i, and the part of the next one up to x. The returns above
    // make sure that sample i + 1 exists.
    return areas[i] +
           static_cast<double>((level.heightData()[i] + level.GetCachedElevation(x)) / 2 * (x - start));
}

Landscape::Spot Landscape::At(float x, float depth) const {
    // The lower limit keeps the divisions by reach below from dividing by zero on the track.
    const float reach = std::max((depth - trackEdge) * smoothing, Level::vertexSpacing);
    const float left = level.GetCachedElevation(x - reach), right = level.GetCachedElevation(x + reach);
    // Moving the stretch to the right gains the height at its right end and loses that at its
    // left, so this is also the exact slope of the average.
    const float slope = (right - left) / (2 * reach);
    // Negative depths end here too, so all land towards the camera has the height of the track.
    if (depth <= trackEdge) return {level.GetCachedElevation(x), slope, 0};
    const auto mean =
        static_cast<float>((AreaUpTo(x + reach) - AreaUpTo(x - reach)) / static_cast<double>(2 * reach));
    // A longer stretch pulls the average towards the heights at its ends. With ends of 3 and 5, an
    // average of 3.5 and a reach of 13, the land rises by (4 - 3.5) / 13 * 1.3 = 0.05 for each
    // metre of depth.
    return {mean, slope, ((left + right) / 2 - mean) / reach * smoothing};
}

MeshData Landscape::Move(const MeshData& mesh, const glm::mat4& place) {
    MeshData moved = mesh;
    // Normals must turn but not shift, so the matrix loses its translation. They stay right as
    // long as the place scales all axes alike.
    const glm::mat3 turn(place);
    for (Vector3& position : moved.positions) position = Vector3(place * Vector4(position, 1));
    for (Vector3& normal : moved.normals) normal = Normalize(turn * normal);
    return moved;
}

MeshData Landscape::Bend(const MeshData& mesh, const glm::mat4& place) const {
    // The mesh is moved first because At needs places along the track, not within the mesh.
    MeshData bent = Move(mesh, place);
    for (size_t i = 0; i < bent.positions.size(); ++i) {
        Vector3& position = bent.positions[i];
        const Spot spot = At(position.x, position.z);
        position.y += spot.height;
        // Tilts the normal against the slope: one that points straight up becomes (-0.5, 1, 0)
        // before scaling where the land rises by 0.5 to the right. One that lies level stays as it
        // is.
        bent.normals[i] =
            Normalize(bent.normals[i] - Vector3(spot.slopeX, 0, spot.slopeZ) * bent.normals[i].y);
    }
    return bent;
}

MeshData Landscape::ShadowOf(const MeshData& land, const Vector3& light) {
    // Sine of the angle up to which light that leaves a slope leaves no dark.
    constexpr float grazing = 0.03f;
    SunView view(land, light);
    ForEachTriangle(land, [&](const uint32_t* corners) {
        const Vector3 &a = land.positions[corners[0]], &b = land.positions[corners[1]],
                      &c = land.positions[corners[2]];
        const Vector3 normal = glm::cross(b - a, c - a);
        // The normal is not of length 1, so its length stands on the other side. A triangle
        // without area gives 0 > 0 and is left out. The light must have length 1 for grazing to be
        // a sine.
        if (glm::dot(normal, light) > grazing * glm::length(normal)) view.Shade(corners);
    });
    MeshData shadow;
    // Needs a second pass, as a triangle may share cells with one that comes later. Lit triangles
    // over dark cells are taken as well.
    ForEachTriangle(land, [&](const uint32_t* corners) {
        if (!view.IsShaded(corners)) return;
        for (int i = 0; i < 3; ++i) {
            // The index is the number of points so far, so it must be stored before its point is
            // added.
            shadow.parts.front().push_back(static_cast<uint32_t>(shadow.positions.size()));
            shadow.positions.push_back(land.positions[corners[i]]);
        }
    });
    return shadow;
}

void Landscape::AddRelief(const MeshData& tile) {
    // groundEnd is taken from the tile as given, before the loop below puts the water behind the
    // ground.
    Relief& relief = reliefs.emplace_back(Relief{tile, Mesh(tile).bounds(), tile.parts.front().size(), {}});
    std::vector<uint32_t>& all = relief.tile.parts.front();
    for (size_t part = 1; part < tile.parts.size(); ++part)
        all.insert(all.end(), tile.parts[part].begin(), tile.parts[part].end());
    relief.strips.resize(relief.StripAt(relief.box.max.x) + 1);
    for (uint32_t i = 0; i + 2 < all.size(); i += 3) {
        const auto [left, right] = std::minmax(
            {tile.positions[all[i]].x, tile.positions[all[i + 1]].x, tile.positions[all[i + 2]].x});
        // A triangle goes into each strip that it touches. In a box that begins at -1, one from
        // 0.2 to 1.1 goes into strips 2 to 4.
        for (size_t strip = relief.StripAt(left); strip <= relief.StripAt(right); ++strip)
            relief.strips[strip].push_back(i);
    }
}

std::optional<float> Landscape::ReliefAt(float x, float depth) const {
    float highest = std::numeric_limits<float>::lowest();
    // Stays true when no triangle covers the place, so that ends like water.
    bool isWater = true;
    for (const Relief& relief : reliefs) {
        if (depth < relief.box.min.z || depth > relief.box.max.z) continue;
        // Brings x back into the one stored tile: with a box from -5 to 5, 23 becomes -5 + 3 = -2.
        const Vector2 place(relief.box.min.x + Repeat(x, relief.box.size().x), depth);
        const auto& positions = relief.tile.positions;
        const auto& corners = relief.tile.parts.front();
        for (const uint32_t i : relief.strips[relief.StripAt(place.x)]) {
            // The place as shares of the ways along two sides of the triangle.
            const Vector3 &start = positions[corners[i]], b = positions[corners[i + 1]] - start,
                          c = positions[corners[i + 2]] - start;
            const Vector2 way = place - Vector2(start.x, start.z);
            const float area = b.x * c.z - b.z * c.x;
            const float shareB = (way.x * c.z - way.y * c.x) / area;
            const float shareC = (b.x * way.y - b.z * way.x) / area;
            // Written as a negation so that triangles standing upright, whose area is 0 from
            // above, fail by their infinite or undefined shares.
            if (!(shareB >= 0 && shareC >= 0 && shareB + shareC <= 1)) continue;
            const float height = start.y + shareB * b.y + shareC * c.y;
            // The highest surface wins. At equal heights the first one found stays, which within a
            // tile is the ground, as its triangles come before the water.
            if (height <= highest) continue;
            highest = height;
            isWater = i >= relief.groundEnd;
        }
    }
    if (isWater) return std::nullopt;
    return highest;
}

std::optional<float> Landscape::HeightAt(float x, float depth) const {
    const auto relief = ReliefAt(x, depth);
    return relief ? std::optional(At(x, depth).height + *relief) : std::nullopt;
}
