#include "engine/draw/Mesh.h"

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

void MeshData::Append(const MeshData& other, const glm::mat4& matrix) {
    const size_t before = positions.size();
    const size_t added = other.positions.size();
    AppendList(normals, before, other.normals, added, Vector3(0, 1, 0));
    AppendList(colours, before, other.colours, added, Colour::white);
    AppendList(uvs, before, other.uvs, added, Vector2(0, 0));
    const glm::mat3 turn = glm::inverseTranspose(glm::mat3(matrix));
    for (size_t i = before; i < normals.size(); ++i) normals[i] = Normalize(turn * normals[i]);
    for (const Vector3& position : other.positions) positions.emplace_back(matrix * Vector4(position, 1));

    // A mirroring matrix turns every triangle over.
    const bool isMirrored = glm::determinant(glm::mat3(matrix)) < 0;
    std::vector<uint32_t>& triangles = parts.front();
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

MeshData& Mesh::Edit() {
    isGpuCurrent = false;
    isBoxCurrent = false;
    return content;
}

const Bounds& Mesh::bounds() const {
    if (!isBoxCurrent) {
        box = {};
        for (const Vector3& position : content.positions) box.Enclose(position);
        isBoxCurrent = true;
    }
    return box;
}

}  // namespace Engine
