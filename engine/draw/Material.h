#pragma once

#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"
#include "engine/math/Colour.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// What a surface looks like: a shader and values for its properties. Renderers share materials; copy one to
/// change it for yourself.
class Material {
public:
    /// Takes the name of a file in assets/shaders. Raises a FormatError when there is none.
    explicit Material(std::string_view shaderName = "Surface");

    std::string name;  ///< as its model calls it

    /// Lower queues are drawn first: opaque things have 2000, what one can see through 3000.
    int renderQueue;

    const Shader& shader() const { return *program; }
    /// Draws with another shader from now on; values whose names it shares stay.
    void SetShader(std::string_view shaderName);

    bool Has(std::string_view property) const { return program->Find(property) >= 0; }

    // A value for a property that the shader does not have is ignored.
    void SetNumber(std::string_view property, float value) { Set(property, {value, 0, 0, 0}, false); }
    void SetVector(std::string_view property, const Vector4& value) { Set(property, value, false); }
    void SetColour(std::string_view property, const Colour& value) { Set(property, value.ToVector(), true); }
    void SetTexture(std::string_view property, std::shared_ptr<Texture> texture);

    // What was set, else the shader's default; zero or none for a property that the shader does not have.
    float Number(std::string_view property) const { return Vector(property).x; }
    Vector4 Vector(std::string_view property) const;
    std::shared_ptr<Texture> TextureOf(std::string_view property) const;

private:
    friend class Painter;

    struct Value {
        bool isSet = false;
        bool isColour = false;  ///< given as sRGB codes, computed with as linear light
        Vector4 vector{0};
        std::shared_ptr<Texture> texture;
    };

    void Set(std::string_view property, const Vector4& value, bool isColour);

    std::shared_ptr<Shader> program;
    std::vector<Value> values;  ///< in the order of the shader's properties
};

}  // namespace Engine
