/*
 * Reads binary glTF files into the parts and clips of a Model, and builds scene objects from them.
 * `ReadModel` takes a ModelReader through its steps: materials first, since meshes look them up by
 * index, then nodes, skins and clips, and at last a wait for the textures that other threads
 * decode. Nodes become parts in an order that puts parents before their children, and
 * `Instantiate` relies on this. References that lead nowhere in a file surface as
 * `std::out_of_range` and leave as a FormatError.
 */
#include "engine/draw/Model.h"

#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"
#include "engine/draw/SkinnedMeshRenderer.h"

#include <algorithm>
#include <cstring>
#include <future>
#include <limits>
#include <map>

#include <glm/gtc/type_ptr.hpp>
#include <tiny_gltf.h>

namespace Engine {
namespace {

// In the files z points towards the viewer; here it points away from him.
Vector3 Mirror(const Vector3& v) {
    // Its own inverse, so the same change leads both ways. It fits positions, directions and
    // normals, but not scales, which have no sign to turn.
    return {v.x, v.y, -v.z};
}

// Mirrors on both sides: the right one takes a point back to the file's space, the left one brings
// the result into ours. A shift by (1, 2, 3) becomes one by (1, 2, -3).
glm::mat4 Mirror(const glm::mat4& matrix) {
    const glm::mat4 mirror(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1);
    return mirror * matrix * mirror;
}

// Reads one file, in this order: `ReadMaterials` if they are wanted, `Read`, then
// `FinishTextures`. It must outlive the decoding of its textures, because those tasks read image
// bytes that lie in `gltf`.
class ModelReader {
public:
    // Parses the whole file at once; the other methods then pick from `gltf`.
    explicit ModelReader(const std::string& file) {
        const std::string content = ReadFile(file);
        tinygltf::TinyGLTF reader;
        // Has to be set before loading, which calls it for the images it meets.
        reader.SetImageLoader(&KeepImage, nullptr);
        std::string error, warning;
        if (!reader.LoadBinaryFromMemory(&gltf, &error, &warning,
                                         reinterpret_cast<const unsigned char*>(content.data()),
                                         static_cast<unsigned>(content.size())))
            throw FormatError(file + " is no model: " + error);
    }

    // Keeps the order of the file, so that a primitive's material number is also an index into
    // `materials`.
    void ReadMaterials() {
        hasMaterials = true;
        for (const tinygltf::Material& material : gltf.materials) materials.push_back(ReadMaterial(material));
    }

    /// Until then the textures of materials are empty.
    void FinishTextures() {
        // `get` waits for a picture and raises here what went wrong while it was decoded on its
        // thread.
        for (std::future<void>& picture : pictures) picture.get();
    }

    // Fills the parts, then the skins, then the clips. The latter two translate node numbers
    // through `partOfNode`, which is complete only after the walk through the tree.
    void Read(Model& model) {
        // -1 marks nodes that the scene does not reach. Skins and clips pass over these.
        partOfNode.assign(gltf.nodes.size(), -1);
        // A file that names no default scene has -1 here, and its scene 0 is taken. Without any
        // scene `at` throws.
        for (const int node : gltf.scenes.at(static_cast<size_t>(std::max(gltf.defaultScene, 0))).nodes)
            ReadNode(model, node, -1);
        // A loop of its own, because a joint may be a node that the walk reaches later than the
        // figure it bends.
        for (size_t node = 0; node < gltf.nodes.size(); ++node)
            if (partOfNode[node] >= 0 && gltf.nodes[node].skin >= 0)
                ReadSkin(model.parts[static_cast<size_t>(partOfNode[node])],
                         At(gltf.skins, gltf.nodes[node].skin));
        for (const tinygltf::Animation& animation : gltf.animations) ReadClip(model, animation);
    }

private:
    // Images are decoded by Image, which is stricter.
    static bool KeepImage(tinygltf::Image* image, int, std::string*, std::string*, int, int,
                          const unsigned char* bytes, int size, void*) {
        // Keeps the encoded bytes as they are in the file, for `ReadTexture` to decode later.
        image->image.assign(bytes, bytes + size);
        // Tells the library that the image is in order, so that loading goes on.
        return true;
    }

    template <class T>
    static const T& At(const std::vector<T>& list, int index) {
        // An index of -1, which glTF readers use for "none", turns into a huge number in the cast,
        // so that `at` throws for it as for one that is too large. `ReadModel` makes a FormatError
        // of that.
        return list.at(static_cast<size_t>(index));
    }

    // Adds a node and then, by recursion, those below it. A part is thus stored before its
    // children, and `parent` is less than the part's own index.
    void ReadNode(Model& model, int index, int parent) {
        const tinygltf::Node& node = At(gltf.nodes, index);
        Model::Part part;
        part.name = node.name;
        part.parent = parent;
        const auto vector = [](const std::vector<double>& v) { return Vector3(v.at(0), v.at(1), v.at(2)); };
        if (!node.translation.empty()) part.position = Mirror(vector(node.translation));
        if (!node.scale.empty()) part.scale = vector(node.scale);
        // The file has x, y, z, w, while the constructor wants w first. Mirroring z turns
        // rotations about x and y the other way and leaves those about z: a quarter turn about x,
        // (0.707, 0, 0, 0.707), becomes w 0.707 and x -0.707. Normalizing removes what rounding
        // has added.
        if (const auto& r = node.rotation; !r.empty())
            part.rotation =
                glm::normalize(Quaternion(static_cast<float>(r.at(3)), static_cast<float>(-r.at(0)),
                                          static_cast<float>(-r.at(1)), static_cast<float>(r.at(2))));
        if (node.mesh >= 0) ReadMesh(part, At(gltf.meshes, node.mesh));
        // The size before the push is the index that the part is about to get. It is noted under
        // the node's number, and handed to the children as their parent.
        const int own = partOfNode.at(static_cast<size_t>(index)) = static_cast<int>(model.parts.size());
        // Moved in before the children are read: they add to the same list, which may then move
        // its entries, so no reference to this part may be kept across the recursion.
        model.parts.push_back(std::move(part));
        for (const int child : node.children) ReadNode(model, child, own);
    }

    // Joins the primitives of a mesh into one set of corners, with a part of triangles for each.
    // Nodes that share a mesh in the file get a copy each, so that `ReadSkin` can add bind poses
    // to one without touching another.
    void ReadMesh(Model::Part& part, const tinygltf::Mesh& mesh) {
        MeshData data;
        // A new MeshData begins with one empty part, which would shift the parts against their
        // materials.
        data.parts.clear();
        for (const tinygltf::Primitive& primitive : mesh.primitives) {
            // Indices count from the start of their own primitive. If the first has 24 corners,
            // index 5 of the second becomes 29.
            const auto first = static_cast<uint32_t>(data.positions.size());
            ReadCorners(data, primitive);
            std::vector<uint32_t>& triangles = data.parts.emplace_back();
            // A primitive without indices has -1 here, so that the file is refused rather than
            // drawn without them.
            const std::vector<float> indices = ReadNumbers(primitive.indices, 1);
            // One or two indices left over at the end make no triangle and are dropped. The
            // corners 0, 1, 2 are stored as 0, 2, 1.
            for (size_t i = 0; i + 2 < indices.size(); i += 3)
                for (const size_t corner : {i, i + 2, i + 1})  // the mirror turned them over
                    triangles.push_back(first + static_cast<uint32_t>(indices[corner]));
            // One material for each part, even where the primitive names none, as renderers match
            // the two lists by index.
            if (hasMaterials)
                part.materials.push_back(primitive.material >= 0 ? At(materials, primitive.material)
                                                                 : std::make_shared<Material>());
        }
        part.mesh = std::make_shared<Mesh>(std::move(data));
    }

    // Appends the corners of one primitive. Normals, texture places and colours that are missing
    // get plain values, so that these lists stay as long as `positions` even if only some
    // primitives of the mesh have them.
    void ReadCorners(MeshData& data, const tinygltf::Primitive& primitive) const {
        // A missing attribute gives an empty list, which `has` then finds too short.
        const auto field = [&](const char* name, size_t count) {
            const auto found = primitive.attributes.find(name);
            return found == primitive.attributes.end() ? std::vector<float>()
                                                       : ReadNumbers(found->second, count);
        };
        const auto positions = field("POSITION", 3), normals = field("NORMAL", 3),
                   uvs = field("TEXCOORD_0", 2);
        const auto colours = field("COLOR_0", 4), bones = field("JOINTS_0", 4),
                   weights = field("WEIGHTS_0", 4);
        const size_t count = positions.size() / 3;
        // True if a list has `size` numbers for each position: 8 positions go with 24 numbers of
        // normals.
        const auto has = [count](const std::vector<float>& values, size_t size) {
            return values.size() == count * size;
        };
        for (size_t i = 0; i < count; ++i) {
            const auto three = [i](const std::vector<float>& v) {
                return Vector3(v[i * 3], v[i * 3 + 1], v[i * 3 + 2]);
            };
            const auto four = [i](const std::vector<float>& v) {
                return Vector4(v[i * 4], v[i * 4 + 1], v[i * 4 + 2], v[i * 4 + 3]);
            };
            data.positions.push_back(Mirror(three(positions)));
            data.normals.push_back(has(normals, 3) ? Mirror(three(normals)) : Vector3(0, 1, 0));
            // The file counts v down from the upper edge, our textures count up from the lower
            // one: 0.25 becomes 0.75.
            data.uvs.push_back(has(uvs, 2) ? Vector2(uvs[i * 2], 1 - uvs[i * 2 + 1]) : Vector2(0));
            const Vector4 colour = has(colours, 4) ? four(colours) : Vector4(1);
            data.colours.push_back({colour.x, colour.y, colour.z, colour.w});
            // Bones and weights mean nothing without each other, so they are taken as a pair or
            // not at all.
            if (!has(bones, 4) || !has(weights, 4)) continue;
            const Vector4 bone = four(bones);
            data.bones.push_back({static_cast<uint8_t>(bone.x), static_cast<uint8_t>(bone.y),
                                  static_cast<uint8_t>(bone.z), static_cast<uint8_t>(bone.w)});
            data.weights.push_back(four(weights));
        }
    }

    // Gives a figure its bones. Entry i of `part.bones` and of `bindPoses` both belong to joint i
    // of the skin, which is also what the bone numbers of the corners count.
    void ReadSkin(Model::Part& part, const tinygltf::Skin& skin) {
        const std::vector<float> numbers = ReadNumbers(skin.inverseBindMatrices, 16);
        std::vector<glm::mat4>& poses = part.mesh->Edit().bindPoses;
        // Checked before the loop, so that each joint finds its 16 numbers; more than needed do no
        // harm.
        if (numbers.size() < skin.joints.size() * 16)
            throw FormatError("A figure of a model lacks bind poses");
        for (size_t i = 0; i < skin.joints.size(); ++i) {
            part.bones.push_back(At(partOfNode, skin.joints[i]));
            // `make_mat4` takes the numbers column by column, which is how glTF stores them.
            poses.push_back(Mirror(glm::make_mat4(&numbers.at(i * 16))));
        }
    }

    // Turns the channels of an animation into moves that find their part by name: "translation" of
    // the node "hand.L" becomes "hand.L/position".
    void ReadClip(Model& model, const tinygltf::Animation& animation) {
        Model::Clip& clip = model.clips.emplace_back();
        clip.name = animation.name;
        for (const tinygltf::AnimationChannel& channel : animation.channels) {
            const std::string& path = channel.target_path;
            const bool isPosition = path == "translation";
            const int part = channel.target_node < 0 ? -1 : At(partOfNode, channel.target_node);
            // Passes over nodes outside the scene and over paths that parts do not have, such as
            // the weights of morph targets.
            if (part < 0 || (!isPosition && path != "rotation" && path != "scale")) continue;
            clip.moves.push_back({At(model.parts, part).name + "/" + (isPosition ? "position" : path),
                                  ReadFrames(At(animation.samplers, channel.sampler), path)});
        }
    }

    std::shared_ptr<KeyFrames> ReadFrames(const tinygltf::AnimationSampler& sampler,
                                          std::string_view path) const {
        // Such samplers store three values for each key, two of them tangents, so the reading
        // below would mix them up.
        if (sampler.interpolation == "CUBICSPLINE")
            throw FormatError("A clip of a model has curves; export it with sampled animations");
        const bool isRotation = path == "rotation";
        const size_t count = isRotation ? 4 : 3;
        const std::vector<float> times = ReadNumbers(sampler.input, 1);
        const std::vector<float> numbers = ReadNumbers(sampler.output, count);
        const auto frames = std::make_shared<KeyFrames>();
        if (isRotation) frames->kind = KeyFrames::Kind::Rotations;
        // Steps are written as two keys at one time. Values A at 1 and B at 2 become A at 0, A at
        // 1, A at 2 and B at 2; without steps the third of these is left out.
        for (size_t i = 0; i < times.size(); ++i) {
            // With fewer values than times, `at` throws and the file is refused.
            const auto number = [&](size_t k) { return numbers.at(i * count + k); };
            Vector4 value(number(0), number(1), number(2), 0);
            // The same mirroring as in `ReadNode`, but here x, y, z, w stay in the order of the
            // file. Scales pass unchanged.
            if (isRotation)
                value = {-number(0), -number(1), number(2), number(3)};
            else if (path == "translation")
                value.z = -value.z;
            // The value stays up to here: before the first key, and between keys that are steps.
            if (i == 0 ? times[i] > 0 : sampler.interpolation == "STEP")
                frames->keys.push_back({i == 0 ? 0 : times[i], i == 0 ? value : frames->keys.back().value});
            frames->keys.push_back({times[i], value});
        }
        return frames;
    }

    // All numbers of a list whose entries have `count` each. Whole numbers may stand for shares of one.
    std::vector<float> ReadNumbers(int index, size_t count) const {
        const tinygltf::Accessor& list = At(gltf.accessors, index);
        const tinygltf::BufferView& view = At(gltf.bufferViews, list.bufferView);
        const std::vector<unsigned char>& bytes = At(gltf.buffers, view.buffer).data;
        const auto size = static_cast<size_t>(
            std::max(tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(list.componentType)), 1));
        // From one entry to the next. It is larger than an entry where the buffer mixes several
        // lists, such as positions with normals.
        const auto step = static_cast<size_t>(std::max(list.ByteStride(view), 0));
        const size_t start = view.byteOffset + list.byteOffset;
        // The last entry starts `count - 1` steps in and must still fit: 3 entries of 3 floats at
        // a step of 12 need 2 * 12 + 12 = 36 bytes. Empty lists are refused first, since 0 - 1
        // would wrap round.
        if (list.count == 0 || list.count > bytes.size() ||
            start + (list.count - 1) * step + count * size > bytes.size())
            throw FormatError("A model has a list beyond its end");

        std::vector<float> numbers;
        numbers.reserve(list.count * count);
        for (size_t i = 0; i < list.count; ++i)
            for (size_t k = 0; k < count; ++k)
                numbers.push_back(
                    ReadNumber(&bytes[start + i * step + k * size], list.componentType, list.normalized));
        return numbers;
    }

    // Makes a float of one number of any kind that the list may have. As a share, a byte of 255
    // becomes 1 and one of 51 becomes 0.2.
    static float ReadNumber(const unsigned char* bytes, int type, bool isShare) {
        // The argument only names the type. Copying bytes avoids reading a number from an address
        // that does not suit its alignment.
        const auto read = [bytes, isShare]<class T>(T value) {
            std::memcpy(&value, bytes, sizeof value);
            return static_cast<float>(value) /
                   (isShare ? static_cast<float>(std::numeric_limits<T>::max()) : 1.0f);
        };
        switch (type) {
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return read(uint8_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return read(uint16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return read(uint32_t());
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                return read(float());
            default:
                throw FormatError("A model has numbers of an unknown kind");
        }
    }

    // The file's extras hold what our surfaces need; its other values are for other programs.
    std::shared_ptr<Material> ReadMaterial(const tinygltf::Material& source) {
        // Without extras each `Has` is false, which leaves the shader "Surface" with its default
        // values.
        const tinygltf::Value& extras = source.extras;
        const auto material = std::make_shared<Material>(
            extras.Has("shader") ? extras.Get("shader").Get<std::string>() : "Surface");
        material->name = source.name;
        if (extras.Has("colour"))
            material->SetColour("_Color",
                                Colour::Parse(extras.Get("colour").Get<std::string>(), Colour::white));
        // Names in the file beside the shader properties they set. `GetNumberAsDouble` also takes
        // whole numbers, as exporters may write 1 for 1.0.
        for (const auto& [name, property] : {std::pair("rough", "_Rough"),
                                             {"gloss", "_Gloss"},
                                             {"metal", "_Metal"},
                                             {"glow", "_Glow"},
                                             {"haze", "_Haze"},
                                             {"grain", "_Grain"},
                                             {"grain_size", "_GrainSize"}})
            if (extras.Has(name))
                material->SetNumber(property, static_cast<float>(extras.Get(name).GetNumberAsDouble()));
        if (extras.Has("grain")) material->SetTexture("_GrainTex", Grain());
        // The index leads to an entry of `textures` in the file, and that to an image; -1 means
        // that there is none.
        if (const int texture = source.pbrMetallicRoughness.baseColorTexture.index; texture >= 0)
            material->SetTexture("_MainTex", ReadTexture(At(gltf.textures, texture).source));
        return material;
    }

    static std::shared_ptr<Texture> Grain() {
        auto texture = Resources::Load<Texture>("Grain");
        texture->repeats = true;
        texture->SetData(true);
        return texture;
    }

    // Materials that use the same image share one texture, which is decoded once. It is returned
    // while still empty; `FinishTextures` waits for its content.
    std::shared_ptr<Texture> ReadTexture(int image) {
        std::shared_ptr<Texture>& texture = textures[image];
        if (!texture) {
            const auto& bytes = At(gltf.images, image).image;
            texture = std::make_shared<Texture>();
            texture->repeats = true;
            // The task holds the texture by a pointer of its own, but the bytes by reference, so
            // `gltf.images` must not change until it is done.
            pictures.push_back(std::async(std::launch::async, [texture, &bytes] {
                texture->Edit() = Image::Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
                texture->Prepare();
            }));
        }
        return texture;
    }

    // Must stay declared before `pictures`. Members go in reverse order, and futures of
    // `std::async` wait for their tasks as they go, so the bytes outlast the decoding even when
    // `Read` throws.
    tinygltf::Model gltf;
    // Whether `ReadMesh` gives parts their materials; false for ModelShapes.
    bool hasMaterials = false;
    std::vector<std::shared_ptr<Material>> materials;
    std::map<int, std::shared_ptr<Texture>> textures;  ///< by image
    std::vector<std::future<void>> pictures;           ///< of textures, on their way on other threads
    // For each node of the file its index in `Model::parts`, or -1.
    std::vector<int> partOfNode;
};

// Serves both kinds of model, which differ in type and in whether materials are read.
template <class T>
std::shared_ptr<T> ReadModel(const std::string& file, bool hasMaterials) {
    const auto model = std::make_shared<T>();
    try {
        ModelReader reader(file);
        if (hasMaterials) reader.ReadMaterials();
        reader.Read(*model);
        reader.FinishTextures();
    } catch (const std::out_of_range&) {
        // Gathers the failures of the many `at` calls, which know nothing of the file. A
        // FormatError raised deeper passes through unchanged.
        throw FormatError(file + " names something that it does not have");
    }
    return model;
}

}  // namespace

std::shared_ptr<Model> Model::LoadAsset(const std::string& file) {
    return ReadModel<Model>(file, true);
}

std::shared_ptr<ModelShapes> ModelShapes::LoadAsset(const std::string& file) {
    // Leaving out materials also leaves out the grain from Resources and the decoding of textures.
    return ReadModel<ModelShapes>(file, false);
}

// The first of that name, or null. The pointer holds as long as `clips` is not changed.
const Model::Clip* Model::FindClip(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &Clip::name);
    return found == clips.end() ? nullptr : &*found;
}

// Makes or finds the objects first and links the bones afterwards. Entry i of `objects` stands for
// part i, so that indices of parents and bones work for both lists.
void Model::Instantiate(SceneObject& parent) const {
    std::vector<SceneObject*> objects;
    for (const Part& part : parts) {
        SceneObject* above = part.parent < 0 ? &parent : objects[static_cast<size_t>(part.parent)];
        SceneObject* given = above->FindChild(part.name);
        // An object that already serves a part of this run is not taken twice: the second of two
        // siblings named "wheel" gets an object of its own.
        if (given && std::ranges::find(objects, given) != objects.end()) given = nullptr;  // a namesake
        SceneObject& object = *objects.emplace_back(given ? given : &SceneObject::Create(part.name, above));
        // The model decides the place, also for an object that was there before.
        object.transform.SetLocalPosition(part.position);
        object.transform.SetLocalRotation(part.rotation);
        object.transform.SetLocalScale(part.scale);
        if (!part.mesh) continue;
        MeshRenderer& renderer =
            part.bones.empty() ? object.Add<MeshRenderer>() : object.Add<SkinnedMeshRenderer>();
        // Shared with the other instances. `OwnMesh` gives a renderer a copy before its shape is
        // changed.
        renderer.mesh = part.mesh;
        renderer.materials = part.materials;
    }
    // Needs all objects, as a bone may be a part that comes after its figure. The order of `bones`
    // must stay that of the bind poses.
    for (size_t i = 0; i < parts.size(); ++i)
        for (const int bone : parts[i].bones)
            objects[i]->Find<SkinnedMeshRenderer>()->bones.emplace_back(objects[static_cast<size_t>(bone)]);
}

}  // namespace Engine
