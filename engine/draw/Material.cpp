/*
 * Keeps a material's values in a list parallel to the properties of its shader, so that the index
 * found for a name serves for both. SetShader therefore rebuilds the list together with the
 * program, or values would land under the wrong properties.
 */
#include "engine/draw/Material.h"

#include "engine/data/FormatError.h"
#include "engine/data/Resources.h"

namespace Engine {

Material::Material(std::string_view shaderName) {
    SetShader(shaderName);
    renderQueue = program->renderQueue;
}

// The new shader is loaded first, so a missing one leaves the material as it was. When the
// constructor calls this there are no values yet, and the old program, still null, is not touched.
// The renderQueue stays as it is.
void Material::SetShader(std::string_view shaderName) {
    auto shader = Resources::Load<Shader>(shaderName);
    if (!shader) throw FormatError("There is no shader " + std::string(shaderName));
    std::vector<Value> kept(shader->properties.size());
    for (size_t i = 0; i < values.size(); ++i)
        if (const int index = shader->Find(program->properties[i].name); index >= 0)
            kept[static_cast<size_t>(index)] = std::move(values[i]);
    program = std::move(shader);
    values = std::move(kept);
}

void Material::Set(std::string_view property, const Vector4& value, bool isColour) {
    const int index = program->Find(property);
    if (index >= 0) values[static_cast<size_t>(index)] = {true, isColour, value, nullptr};
}

void Material::SetTexture(std::string_view property, std::shared_ptr<Texture> texture) {
    const int index = program->Find(property);
    if (index >= 0)
        values[static_cast<size_t>(index)] = {texture != nullptr, false, Vector4(0), std::move(texture)};
}

Vector4 Material::Vector(std::string_view property) const {
    const int index = program->Find(property);
    if (index < 0) return Vector4(0);
    const Value& value = values[static_cast<size_t>(index)];
    return value.isSet ? value.vector : program->properties[static_cast<size_t>(index)].defaultValue;
}

std::shared_ptr<Texture> Material::TextureOf(std::string_view property) const {
    const int index = program->Find(property);
    return index < 0 ? nullptr : values[static_cast<size_t>(index)].texture;
}

}  // namespace Engine
