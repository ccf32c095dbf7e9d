#pragma once

#include "engine/draw/gpu/GpuContext.h"
#include "engine/math/Vector.h"

#include <array>
#include <string>
#include <vector>

#include <boost/describe/enum.hpp>
#include <glm/mat3x3.hpp>
#include <glm/mat4x4.hpp>

namespace Engine {

class Shader;

/// A shader on the graphics card.
class GpuProgram {
public:
    /// What it draws: the picture, what is far away in it with less work, or only how far things are from the
    /// sun.
    enum class Pass { Picture, FarPicture, Shadow };
    BOOST_DESCRIBE_NESTED_ENUM(Pass, Picture, FarPicture, Shadow)

    /// The card's copy of a shader, compiled when it is first used. Raises std::runtime_error when it cannot
    /// be.
    static const GpuProgram& Of(const Shader& shader, Pass pass);

    /// Draws with it from now on, with the blending, the depth and the sides that the shader asks for.
    void Use() const;

    void SetPlace(const glm::mat4& toWorld) const;
    /// Takes the place of a figure's bones from GpuValues::Bones, or not.
    void SetFigure(bool isFigure) const;
    // By the property's index in the shader; nothing happens for -1.
    void SetProperty(int index, const Vector4& value) const;
    /// The texture that is bound to a unit.
    void SetProperty(int index, int textureUnit) const;

    static constexpr int shadowMapUnit = 0;

private:
    friend struct GpuUse;

    GpuProgram(const Shader& shader, Pass pass);

    struct Property {
        int location;
        int size;  ///< in numbers
    };

    GpuName program;
    int toWorldLocation, normalToWorldLocation, isFigureLocation;
    std::vector<Property> properties;  ///< in the order of the shader's
    const Shader& shader;              ///< which owns it
    const Pass pass;
    static inline thread_local const GpuProgram* used = nullptr;
};

/// The values that all shaders of a picture share, as the card wants them; Scene.glsl says what they mean.
struct FrameValues {
    glm::mat4 toClip, fromClip;
    std::array<glm::mat4, 2> toShadow;
    Vector4 eye, gaze, pictureSize, toSun, sunLight, skyLight, groundLight, horizon, middle, zenith,
        shadowReach, shadowLift;
};

/// Values on the card that all programs read: those of the picture, or the matrices of a figure's bones.
class GpuValues {
public:
    enum class Kind { Frame, Bones };

    static constexpr size_t mostBones = 64;

    explicit GpuValues(Kind kind);
    void Set(const void* values, size_t size) const;

private:
    GpuName buffer;
    Kind kind;
};

}  // namespace Engine
