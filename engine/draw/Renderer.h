#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"

#include <memory>
#include <vector>

namespace Engine {

class Camera;

/// Parts of a mesh that follow each other, drawn with one material. Mesh and material must last until the
/// picture is drawn.
struct DrawCall {
    const Mesh* mesh;
    size_t part;  ///< the first one
    const Material* material;
    glm::mat4 place;  ///< from the mesh's coordinates to the world's
    /// The same for each bone of a figure; then `place` is unused.
    const std::vector<glm::mat4>* bones = nullptr;
    size_t partCount = 1;
};

/// A component that is seen. Cameras draw by render queue, then sorting layer, then drawing order; of equals
/// they draw opaque things from near to far, the others from far to near.
class Renderer : public Component {
public:
    std::vector<std::shared_ptr<Material>> materials;  ///< one for each part; the last serves all that follow
    int sortingLayer = 0;
    int drawingOrder = 0;
    bool castsShadow = true;
    /// Without it only its shadow is. So something large can throw its shadow by a few triangles.
    bool isSeen = true;
    /// Whether it stays as it is for as long as it is shown. Its shadow is drawn once then.
    bool isStill = false;

    /// The upright box in the world around everything that it draws, also while nothing draws it.
    virtual Bounds bounds() const = 0;
    /// Adds what a camera has to draw.
    virtual void Collect(const Camera& camera, std::vector<DrawCall>& calls) = 0;

    ENGINE_DESCRIBE(Renderer, (Component), sortingLayer, drawingOrder, castsShadow)
};

}  // namespace Engine
