/*
 * Joins, slices and measures meshes and computes their normals. Triangles are indices into lists
 * that run parallel to the positions, so joining shifts the indices and slicing numbers them anew.
 * Mesh keeps the box of its data until the next Edit.
 */
#include "engine/draw/Mesh.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include <glm/gtc/matrix_inverse.hpp>

namespace Engine {
namespace {

// Gives a list that only one of two joined meshes has an entry for every position.
template <class T>
void AppendList(std::vector<T>& to, size_t toCount, const std::vector<T>& from, size_t fromCount,
                const T& standIn) {
    if (to.empty() && from.empty()) return;
    to.resize(toCount, standIn);
    to.insert(to.end(), from.begin(), from.end());
    to.resize(toCount + fromCount, standIn);
}

}  // namespace

Bounds MeshData::bounds() const {
    Bounds box;
    for (const Vector3& position : positions) box.Enclose(position);
    return box;
}

void MeshData::Append(const MeshData& other, const glm::mat4& matrix) {
    const size_t before = positions.size();
    const size_t added = other.positions.size();
    AppendList(normals, before, other.normals, added, Vector3(0, 1, 0));
    AppendList(colours, before, other.colours, added, Colour::white);
    AppendList(uvs, before, other.uvs, added, Vector2(0, 0));
    // The inverse transpose keeps normals upright on their surface when the matrix scales
    // unevenly. Only the entries added just now are turned.
    const glm::mat3 turn = glm::inverseTranspose(glm::mat3(matrix));
    for (size_t i = before; i < normals.size(); ++i) normals[i] = Normalize(turn * normals[i]);
    for (const Vector3& position : other.positions) positions.emplace_back(matrix * Vector4(position, 1));

    // A mirroring matrix turns every triangle over.
    const bool isMirrored = glm::determinant(glm::mat3(matrix)) < 0;
    std::vector<uint32_t>& triangles = parts.front();
    // All parts of the other mesh end up in the first part of this one. In a mirrored triangle the
    // last two corners change places, so 0, 1, 2 becomes 0, 2, 1 and faces the same side as
    // before.
    for (const auto& part : other.parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3)
            for (const size_t corner : {i, isMirrored ? i + 2 : i + 1, isMirrored ? i + 1 : i + 2})
                triangles.push_back(part[corner] + static_cast<uint32_t>(before));
}

void MeshData::RecalculateNormals() {
    normals.assign(positions.size(), Vector3(0));
    for (const auto& part : parts)
        for (size_t i = 0; i + 2 < part.size(); i += 3) {
            const Vector3& corner = positions[part[i]];
            // The length of the product makes large triangles count more.
            const Vector3 normal =
                glm::cross(positions[part[i + 1]] - corner, positions[part[i + 2]] - corner);
            for (size_t k = 0; k < 3; ++k) normals[part[i + k]] += normal;
        }
    for (Vector3& normal : normals) normal = Normalize(normal);
}

std::vector<MeshData> MeshData::Slice(MeshData mesh, float width) {
    const Bounds box = mesh.bounds();
    // The slices share the box evenly, so their real width only comes near the one asked for: 25
    // metres at a width of 10 give 3 slices of about 8.3. A mesh without extent along x gives one,
    // which also keeps the division by its size below from meeting 0.
    const float count = std::max(std::round(box.size().x / width), 1.0f);
    std::vector<MeshData> slices(static_cast<size_t>(count));
    if (slices.size() == 1) {
        slices.front() = std::move(mesh);
        return slices;
    }
    for (MeshData& slice : slices) slice.parts.resize(mesh.parts.size());

    constexpr auto none = std::numeric_limits<uint32_t>::max();
    std::vector<std::vector<uint32_t>> places(slices.size(),
                                              std::vector<uint32_t>(mesh.positions.size(), none));
    // The place that a corner has in a slice.
    const auto placeIn = [&](size_t index, uint32_t corner) {
        // A corner is copied into a slice when a triangle there first needs it and is shared by
        // later ones. Corners between two slices are copied into both.
        uint32_t& place = places[index][corner];
        if (place != none) return place;
        MeshData& slice = slices[index];
        const auto take = [corner](auto& to, const auto& from) {
            if (!from.empty()) to.push_back(from[corner]);
        };
        place = static_cast<uint32_t>(slice.positions.size());
        take(slice.positions, mesh.positions);
        take(slice.normals, mesh.normals);
        take(slice.colours, mesh.colours);
        take(slice.uvs, mesh.uvs);
        take(slice.weights, mesh.weights);
        return place;
    };
    for (size_t part = 0; part < mesh.parts.size(); ++part)
        for (size_t i = 0; i + 2 < mesh.parts[part].size(); i += 3) {
            const uint32_t* corners = &mesh.parts[part][i];
            float middle = 0;
            for (size_t k = 0; k < 3; ++k) middle += mesh.positions[corners[k]].x / 3;
            const float share = std::clamp((middle - box.min.x) / box.size().x, 0.0f, 1.0f);
            // Triangles stay whole and go where their middle lies, so a slice may stick out over
            // its border. A share of 0.5 among 3 slices gives 1; a share of 1 would give 3 and is
            // held at 2.
            const size_t index = static_cast<size_t>(std::min(share * count, count - 1));
            for (size_t k = 0; k < 3; ++k) slices[index].parts[part].push_back(placeIn(index, corners[k]));
        }
    return slices;
}

// Marks box and GPU copy as out of date at the call, not at the change. Ask again before changing
// more, since bounds may have stored a box in between.
MeshData& Mesh::Edit() {
    isGpuCurrent = false;
    isBoxCurrent = false;
    return content;
}

const Bounds& Mesh::bounds() const {
    if (!isBoxCurrent) {
        box = content.bounds();
        isBoxCurrent = true;
    }
    return box;
}

}  // namespace Engine
