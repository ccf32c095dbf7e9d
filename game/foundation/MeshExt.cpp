/*
 * Refines triangle meshes by splitting every edge in the middle. Tessellate makes a new
 * EdgeDivider for each round, which appends the middles to the mesh and remembers them across all
 * its parts, so neighbouring triangles share corners.
 */
#include "game/foundation/MeshExt.h"

#include <algorithm>
#include <map>

namespace {

using Engine::MeshData;

/// Puts corners into the middle of edges: one for both triangles that share an edge.
class EdgeDivider {
public:
    explicit EdgeDivider(MeshData& target) : mesh(target) {}

    uint32_t MiddleOf(uint32_t start, uint32_t end) {
        // The smaller index comes first in the key, because neighbours run along a shared edge in
        // opposite directions. The new index is the size of positions before anything is appended.
        const auto [place, isNew] =
            middles.try_emplace(std::minmax(start, end), static_cast<uint32_t>(mesh.positions.size()));
        if (isNew) {
            const auto add = [&](auto& list) {
                if (!list.empty()) list.push_back((list[start] + list[end]) * 0.5f);
            };
            add(mesh.positions);
            add(mesh.colours);
            add(mesh.uvs);
            add(mesh.weights);
        }
        return place->second;
    }

private:
    MeshData& mesh;
    std::map<std::pair<uint32_t, uint32_t>, uint32_t> middles;
};

}  // namespace

void MeshExt::Tessellate(MeshData& mesh, int times) {
    for (; times > 0; --times) {
        EdgeDivider edges(mesh);
        for (std::vector<uint32_t>& part : mesh.parts) {
            std::vector<uint32_t> divided;
            for (size_t i = 0; i + 2 < part.size(); i += 3) {
                const uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
                const uint32_t ab = edges.MiddleOf(a, b), bc = edges.MiddleOf(b, c),
                               ca = edges.MiddleOf(c, a);
                // Three corner triangles and the inner one, all wound like the original, so the
                // faces keep their side.
                divided.insert(divided.end(), {a, ab, ca, ab, b, bc, ca, bc, c, bc, ca, ab});
            }
            part = std::move(divided);
        }
        mesh.RecalculateNormals();
    }
}
