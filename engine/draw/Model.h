#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/math/KeyFrames.h"
#include "engine/math/Quaternion.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class SceneObject;

/// A model from assets/models: a tree of parts that move, with their shapes and materials.
class Model {
public:
    static constexpr std::string_view assetFiles = "models/*.glb";
    /// Raises a FormatError when the file is broken.
    static std::shared_ptr<Model> LoadAsset(const std::string& file);

    struct Part {
        std::string name;
        int parent = -1;  ///< index of a part before it; -1 for one at the top
        Vector3 position{0};
        Quaternion rotation{1, 0, 0, 0};
        Vector3 scale{1};
        std::shared_ptr<Mesh> mesh;  ///< none for a part that only moves others
        std::vector<std::shared_ptr<Material>> materials;
        std::vector<int> bones;  ///< of a figure: indices of parts
    };
    std::vector<Part> parts;

    /// How its parts move, for an Animator beside the ModelInstance.
    struct Clip {
        struct Move {
            std::string what;  ///< the path of a MovedValue: "hand.L/rotation"
            std::shared_ptr<const KeyFrames> frames;
        };
        std::string name;
        std::vector<Move> moves;
    };
    std::vector<Clip> clips;
    const Clip* FindClip(std::string_view name) const;

    /// Makes an object for each part below a parent. An object that is there already under a part's name
    /// becomes that part. All instances share meshes and materials.
    void Instantiate(SceneObject& parent) const;
};

/// A model without its materials, for who has some of his own. It is made of its file alone, so that another
/// thread can read it.
class ModelShapes : public Model {
public:
    static std::shared_ptr<ModelShapes> LoadAsset(const std::string& file);
};

}  // namespace Engine
