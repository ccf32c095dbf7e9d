#include "engine/draw/gpu/GpuMesh.h"

#include "engine/draw/Mesh.h"
#include "engine/draw/gpu/GpuUse.h"

#include <algorithm>
#include <unordered_map>

#include <epoxy/gl.h>

namespace Engine {
namespace {

GpuName MakeBuffer() {
    GLuint name = 0;
    glGenBuffers(1, &name);
    return {name, [](GLuint old) { glDeleteBuffers(1, &old); }};
}

template <class T>
size_t SizeOf(const std::vector<T>& list) {
    return list.size() * sizeof(T);
}

// Drivers treat lists that begin closer to each other as one, and then compile the shader anew for every
// distance: for each small mesh of another size.
constexpr size_t listDistance = 2048;  // bytes

// Gives the bound buffer another size. What was drawn from its old content still is.
void Resize(GLenum target, size_t size) {
    glBufferData(target, static_cast<GLsizeiptr>(size), nullptr, GL_DYNAMIC_DRAW);
}

// Puts a list into the bound buffer, behind what is there.
template <class T>
void Append(GLenum target, const std::vector<T>& list, size_t& end) {
    glBufferSubData(target, static_cast<GLintptr>(end), static_cast<GLsizeiptr>(SizeOf(list)), list.data());
    end += SizeOf(list);
}

// The same for a list with an entry for each corner, which the shader reads from an input. It reads the
// stand-in that Draw sets when there is none.
template <class T>
void AppendInput(GLuint input, const std::vector<T>& list, size_t& end) {
    const auto* const start = reinterpret_cast<const void*>(end);
    if (list.empty()) {
        glDisableVertexAttribArray(input);
        return;
    }
    const size_t next = end + listDistance;
    Append(GL_ARRAY_BUFFER, list, end);
    end = std::max(end, next);
    glEnableVertexAttribArray(input);
    if constexpr (std::is_same_v<T, std::array<uint8_t, 4>>)
        glVertexAttribIPointer(input, 4, GL_UNSIGNED_BYTE, 0, start);
    else
        glVertexAttribPointer(input, sizeof(T) / sizeof(float), GL_FLOAT, GL_FALSE, 0, start);
}

// For each corner of a mesh the one that stands for all in the same cell of a grid. Bones move apart, so
// each has corners of its own.
std::vector<uint32_t> JoinCorners(const MeshData& data, float cell) {
    std::unordered_map<uint64_t, uint32_t> corners(data.positions.size());
    std::vector<uint32_t> joined(data.positions.size());
    for (uint32_t i = 0; i < joined.size(); ++i) {
        const glm::ivec3 place(glm::floor(data.positions[i] / cell));
        uint64_t key = data.bones.empty() ? 0 : data.bones[i][0];
        for (int axis = 0; axis < 3; ++axis) key = key << 20 ^ static_cast<uint32_t>(place[axis]);
        joined[i] = corners.try_emplace(key, i).first->second;
    }
    return joined;
}

// What is left of triangles when some of their corners become one.
std::vector<uint32_t> Coarsen(const std::vector<uint32_t>& triangles, const std::vector<uint32_t>& joined) {
    std::vector<std::array<uint32_t, 3>> kept;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        std::array triangle{joined[triangles[i]], joined[triangles[i + 1]], joined[triangles[i + 2]]};
        std::ranges::sort(triangle);
        if (triangle[0] != triangle[1] && triangle[1] != triangle[2]) kept.push_back(triangle);
    }
    std::ranges::sort(kept);
    kept.erase(std::unique(kept.begin(), kept.end()), kept.end());
    std::vector<uint32_t> result;
    for (const auto& triangle : kept) result.insert(result.end(), triangle.begin(), triangle.end());
    return result;
}

}  // namespace

const GpuMesh& GpuMesh::Of(const Mesh& mesh) {
    auto& content = mesh.gpu.content;
    if (!content || !static_cast<GpuMesh*>(content.get())->layout.isCurrent()) {
        content = std::shared_ptr<GpuMesh>(new GpuMesh());
        mesh.isGpuCurrent = false;
    }
    GpuMesh& copy = *static_cast<GpuMesh*>(content.get());
    if (!mesh.isGpuCurrent) copy.Send(mesh.data());
    mesh.isGpuCurrent = true;
    return copy;
}

GpuMesh::GpuMesh() : corners(MakeBuffer()) {
    GLuint name = 0;
    glGenVertexArrays(1, &name);
    layout = {name, [](GLuint old) { glDeleteVertexArrays(1, &old); }};
}

void GpuMesh::Send(const MeshData& data) {
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, corners);
    Resize(GL_ARRAY_BUFFER, SizeOf(data.positions) + SizeOf(data.normals) + SizeOf(data.colours) +
                                SizeOf(data.uvs) + SizeOf(data.weights) + SizeOf(data.bones) +
                                6 * listDistance);
    size_t end = 0;
    AppendInput(0, data.positions, end);
    AppendInput(1, data.normals, end);
    AppendInput(2, data.colours, end);
    AppendInput(3, data.uvs, end);
    AppendInput(4, data.weights, end);
    AppendInput(5, data.bones, end);

    fine.Send(data.parts);
    coarse.clear();
}

void GpuMesh::Triangles::Send(const std::vector<std::vector<uint32_t>>& parts) {
    if (!buffer.isCurrent()) buffer = MakeBuffer();
    size_t size = 0;
    for (const auto& part : parts) size += SizeOf(part);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    Resize(GL_ELEMENT_ARRAY_BUFFER, size);
    partEnds.clear();
    size_t end = 0;
    for (const auto& part : parts) {
        Append(GL_ELEMENT_ARRAY_BUFFER, part, end);
        partEnds.push_back(end);
    }
}

size_t GpuMesh::DrawCoarse(const Mesh& mesh, size_t part, size_t count, float smallest) const {
    Triangles& triangles = coarse[smallest];
    if (triangles.partEnds.empty()) {
        const std::vector<uint32_t> joined = JoinCorners(mesh.data(), smallest);
        std::vector<std::vector<uint32_t>> parts;
        for (const auto& fineTriangles : mesh.data().parts) parts.push_back(Coarsen(fineTriangles, joined));
        glBindVertexArray(layout);
        triangles.Send(parts);
    }
    return Draw(triangles, part, count);
}

size_t GpuMesh::Draw(const Triangles& triangles, size_t part, size_t count) const {
    const size_t begin = part ? triangles.partEnds[part - 1] : 0;
    const size_t cornerCount = (triangles.partEnds[part + count - 1] - begin) / sizeof(uint32_t);
    glBindVertexArray(layout);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangles.buffer);
    glVertexAttrib3f(1, 0, 1, 0);
    glVertexAttrib4f(2, 1, 1, 1, 1);
    glVertexAttrib2f(3, 0, 0);
    glVertexAttrib4f(4, 0, 0, 0, 0);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(cornerCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(begin));
    GpuUse::Note();
    return cornerCount / 3;
}

}  // namespace Engine
