#include "engine/draw/gpu/GpuMesh.h"

#include "engine/draw/Mesh.h"

#include <epoxy/gl.h>

namespace Engine {
namespace {

struct Corner {
    Vector3 position;
    Vector3 normal;
    Colour colour;
    Vector2 uv;
};

// How bones pull at a corner.
struct Pull {
    Vector4 weights;
    std::array<uint8_t, 4> bones;
};

GpuName MakeBuffer(GLenum target, const void* data, size_t size) {
    GLuint name = 0;
    glGenBuffers(1, &name);
    glBindBuffer(target, name);
    glBufferData(target, static_cast<GLsizeiptr>(size), data, GL_STATIC_DRAW);
    return {name, [](GLuint old) { glDeleteBuffers(1, &old); }};
}

void DescribeField(GLuint index, GLint count, size_t offset, size_t step = sizeof(Corner)) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(step),
                          reinterpret_cast<const void*>(offset));
}

template <class T>
T At(const std::vector<T>& list, size_t index, const T& standIn) {
    return index < list.size() ? list[index] : standIn;
}

}  // namespace

const GpuMesh& GpuMesh::Of(const Mesh& mesh) {
    auto& content = mesh.gpu.content;
    if (!content || !static_cast<GpuMesh*>(content.get())->layout.isCurrent())
        content = std::shared_ptr<GpuMesh>(new GpuMesh(mesh));
    return *static_cast<GpuMesh*>(content.get());
}

GpuMesh::GpuMesh(const Mesh& mesh) {
    const MeshData& data = mesh.data();
    std::vector<Corner> all(data.positions.size());
    for (size_t i = 0; i < all.size(); ++i)
        all[i] = {data.positions[i], At(data.normals, i, Vector3(0, 1, 0)),
                  At(data.colours, i, Colour::white), At(data.uvs, i, Vector2(0, 0))};
    std::vector<uint32_t> indices;
    for (const auto& part : data.parts) {
        indices.insert(indices.end(), part.begin(), part.end());
        partEnds.push_back(indices.size());
    }

    GLuint name = 0;
    glGenVertexArrays(1, &name);
    layout = {name, [](GLuint old) { glDeleteVertexArrays(1, &old); }};
    glBindVertexArray(layout);
    corners = MakeBuffer(GL_ARRAY_BUFFER, all.data(), all.size() * sizeof(Corner));
    triangles = MakeBuffer(GL_ELEMENT_ARRAY_BUFFER, indices.data(), indices.size() * sizeof(uint32_t));
    DescribeField(0, 3, offsetof(Corner, position));
    DescribeField(1, 3, offsetof(Corner, normal));
    DescribeField(2, 4, offsetof(Corner, colour));
    DescribeField(3, 2, offsetof(Corner, uv));
    if (data.bones.empty()) return;

    std::vector<Pull> pulls(all.size());
    for (size_t i = 0; i < pulls.size(); ++i) pulls[i] = {data.weights[i], data.bones[i]};
    bones = MakeBuffer(GL_ARRAY_BUFFER, pulls.data(), pulls.size() * sizeof(Pull));
    DescribeField(4, 4, offsetof(Pull, weights), sizeof(Pull));
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, sizeof(Pull),
                           reinterpret_cast<const void*>(offsetof(Pull, bones)));
}

void GpuMesh::Draw(size_t part) const {
    const size_t begin = part ? partEnds[part - 1] : 0;
    glBindVertexArray(layout);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(partEnds[part] - begin), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(begin * sizeof(uint32_t)));
}

}  // namespace Engine
