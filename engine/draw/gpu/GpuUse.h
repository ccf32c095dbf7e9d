#pragma once

#include <filesystem>
#include <string>

namespace Engine {

/// Drivers compile a shader when it is first drawn with, and anew for each kind of mesh, target and textures.
/// Each such use is a line of assets/shaders/Uses.txt, in the order in which players meet them:
///     Bike Picture 012345 Screen pm - n
/// The shader and its pass; which inputs of Scene.glsl the mesh has; what is drawn into; and what the
/// textures of the shader's properties are like: p for pictures and n for numbers, m with smaller copies, r
/// when it repeats, o when its size is no power of two.
struct GpuUse {
    /// Draws in this way, but nothing that could be seen.
    static void Repeat(const std::string& use, const std::filesystem::path& shaders, int screenSamples);

    /// Adds what has just been drawn to the file that the variable QRUX_USES names, if there is one.
    static void Note();
};

}  // namespace Engine
