#pragma once

#include "engine/draw/GpuCopy.h"
#include "engine/math/Vector.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// How the things of a material are drawn: a program for the graphics card and what materials can set of it.
///
/// A shader is a GLSL file in assets/shaders. Its vertex stage stands in `#ifdef VERTEX`, and it can include
/// others of that folder. Its uniforms that begin with "_" are the properties of materials; `uniform float
/// _Rough = 0.6;` gives one its default, else numbers are 0 and textures white. These lines set the rest:
///     #pragma queue 3000     the render queue of its materials, normally 2000
///     #pragma blend alpha    what lies behind shines through (alpha), or is added to (add)
///     #pragma depth test     hidden by what is nearer, but hides nothing; off: drawn over everything
///     #pragma sides both     triangles are seen from behind, too
class Shader {
public:
    static constexpr std::string_view assetFiles = "shaders/*.glsl";
    static std::shared_ptr<Shader> LoadAsset(const std::string& file) {
        return std::make_shared<Shader>(file);
    }

    enum class Blend { None, Alpha, Add };
    enum class Depth { Write, Test, Off };

    struct Property {
        std::string name;
        enum class Kind { Number, Vector, Texture } kind;
        Vector4 defaultValue;
    };

    explicit Shader(std::string path);

    const std::string file;
    std::vector<Property> properties;
    int renderQueue = 2000;
    Blend blend = Blend::None;
    Depth depth = Depth::Write;
    bool isTwoSided = false;

    /// The property's index; -1 when there is none of that name.
    int Find(std::string_view name) const;

private:
    friend class GpuProgram;

    void Read(const std::filesystem::path& part);
    void ReadSetting(const std::string& setting, const std::string& value);
    void ReadProperty(const std::string& type, const std::string& name, const std::string& line);

    std::string source;
    mutable GpuCopy gpu;
};

}  // namespace Engine
