/*
 * Note describes the draw that was just made as a line of words, and Repeat makes a draw of the
 * same kind from such a line. The Describe functions read the OpenGL state, while MakeMesh and
 * MakeTexture build something small from the same digits and letters, so the two sides must change
 * together. Note must follow its draw directly, while the program, vertex inputs, target and
 * texture units are still the ones it used.
 */
#include "engine/draw/gpu/GpuUse.h"

#include "engine/data/Enum.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"
#include "engine/draw/gpu/GpuMesh.h"
#include "engine/draw/gpu/GpuProgram.h"
#include "engine/draw/gpu/GpuTarget.h"
#include "engine/draw/gpu/GpuTexture.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fstream>
#include <list>
#include <mutex>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include <epoxy/gl.h>

namespace Engine {
namespace {

// Lists the numbers of the inputs that are switched on, so a mesh with positions, normals and uvs
// gives "013".
std::string DescribeMesh() {
    std::string inputs;
    for (GLuint i = 0; i < 6; ++i) {
        GLint isOn = 0;
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &isOn);
        if (isOn) inputs += std::to_string(i);
    }
    return inputs;
}

std::string DescribeTarget() {
    const auto ask = [](GLenum attachment, GLenum what) {
        GLint value = 0;
        glGetFramebufferAttachmentParameteriv(GL_DRAW_FRAMEBUFFER, attachment, what, &value);
        return static_cast<GLenum>(value);
    };
    // The attachments tell the targets apart: without colours it is a shadow map, with colours and
    // depth a screen. Colours alone are a texture, whose encoding separates pictures from numbers.
    const bool hasDepth = ask(GL_DEPTH_ATTACHMENT, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_TYPE) != GL_NONE;
    if (ask(GL_COLOR_ATTACHMENT0, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_TYPE) == GL_NONE) return "Shadows";
    if (hasDepth) return "Screen";
    return ask(GL_COLOR_ATTACHMENT0, GL_FRAMEBUFFER_ATTACHMENT_COLOR_ENCODING) == GL_SRGB ? "Picture"
                                                                                          : "Numbers";
}

std::string DescribeTexture(GLenum unit) {
    glActiveTexture(GL_TEXTURE0 + unit);
    const auto ask = [](GLenum what) {
        GLint value = 0;
        glGetTexLevelParameteriv(GL_TEXTURE_2D, 0, what, &value);
        return value;
    };
    GLint filter = 0, edge = 0;
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, &filter);
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, &edge);
    // A power of two has a single bit, so 8 & 7 is 0, while 6 & 5 is 4.
    const auto isOdd = [](GLint size) { return (size & (size - 1)) != 0; };
    std::string kind = ask(GL_TEXTURE_INTERNAL_FORMAT) == GL_SRGB8_ALPHA8 ? "p" : "n";
    if (filter == GL_LINEAR_MIPMAP_LINEAR) kind += 'm';
    if (edge == GL_REPEAT) kind += 'r';
    if (isOdd(ask(GL_TEXTURE_WIDTH)) || isOdd(ask(GL_TEXTURE_HEIGHT))) kind += 'o';
    return kind;
}

// Makes one triangle. Positions are always there; the other arrays are filled only when their
// digit is among the inputs.
Mesh MakeMesh(const std::string& inputs) {
    const auto has = [&](char input) { return inputs.find(input) != inputs.npos; };
    MeshData data;
    data.positions.resize(3);
    if (has('1')) data.normals.resize(3);
    if (has('2')) data.colours.resize(3);
    if (has('3')) data.uvs.resize(3);
    if (has('4')) data.weights.resize(3);
    if (has('5')) data.bones.resize(3);
    data.parts = {{0, 1, 2}};
    return Mesh(std::move(data));
}

Texture MakeTexture(const std::string& kind) {
    const auto is = [&](char quality) { return kind.find(quality) != kind.npos; };
    // The smallest difference that DescribeTexture would notice: 6 is no power of two, 4 is.
    const int size = is('o') ? 6 : 4;
    Texture texture{Image(size, size)};
    texture.SetData(is('n'));
    texture.hasMipmaps = is('m');
    texture.repeats = is('r');
    return texture;
}

}  // namespace

void GpuUse::Repeat(const std::string& use, const std::filesystem::path& shaders, int screenSamples) {
    constexpr int size = 16;  // pixels
    std::istringstream words(use);
    std::string name, pass, inputs, place;
    // Takes the first four words; those for the textures stay in the stream for the loop below.
    words >> name >> pass >> inputs >> place;

    // The canvas and the picture are declared before the target that draws into them, so they
    // outlive it.
    std::optional<GpuTexture> canvas;
    if (place == "Shadows" || place == "Numbers")
        canvas.emplace(size, size,
                       place == "Shadows" ? GpuTexture::Format::Depth : GpuTexture::Format::Colour);
    const Texture picture{Image(size, size)};
    // "Picture" goes through CanvasOf because the canvas for "Numbers" is stored without sRGB.
    const GpuTarget target = place == "Screen"
                                 ? GpuTarget(size, size, screenSamples)
                                 : GpuTarget(canvas ? *canvas : GpuTexture::CanvasOf(picture), size, size);
    target.Use();

    const Shader shader((shaders / (name + ".glsl")).string());
    const auto itsPass = ParseEnum<GpuProgram::Pass>(pass);
    if (!itsPass) throw std::runtime_error("There is no such pass");
    const GpuProgram& program = GpuProgram::Of(shader, *itsPass);
    program.Use();
    const GpuValues frame(GpuValues::Kind::Frame), bones(GpuValues::Kind::Bones);
    const std::array<glm::mat4, GpuValues::mostBones> noBones{};
    // The bones serve as the frame's values, too: 64 matrices are more than enough to fill its
    // four matrices and twelve vectors.
    frame.Set(&noBones, sizeof(FrameValues));
    bones.Set(&noBones, sizeof noBones);
    const GpuTexture shadowMap(size, size, GpuTexture::Format::Depth);
    shadowMap.Bind(GpuProgram::shadowMapUnit);
    // A list leaves its textures where they are as it grows, and keeps them until the draw below
    // is done.
    std::list<Texture> textures;
    for (size_t i = 0; i < shader.properties.size(); ++i) {
        std::string kind;
        if (shader.properties[i].kind != Shader::Property::Kind::Texture || !(words >> kind)) continue;
        // Unit 0 holds the shadow map, so textures start at 1. A "-" gets a texture and a unit as
        // well, which keeps the numbers in step with those in Note.
        const int unit = static_cast<int>(textures.size()) + 1;
        GpuTexture::Of(textures.emplace_back(MakeTexture(kind))).Bind(unit);
        program.SetProperty(static_cast<int>(i), unit);
    }
    GpuMesh::Of(MakeMesh(inputs)).Draw(0);
}

void GpuUse::Note() {
    // Looked up once, so without the variable later calls return at once.
    static const char* const path = std::getenv("QRUX_USES");
    if (!path) return;
    static std::mutex mutex;  // several threads draw
    const std::lock_guard lock(mutex);
    // Filled from the file at the first call, so that uses noted by earlier runs are not added
    // again.
    static std::set<std::string> known = [] {
        std::set<std::string> lines;
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);) lines.insert(line);
        return lines;
    }();

    // This pointer belongs to the thread, so the draw must have been made on this one, and with a
    // program in use.
    const GpuProgram& program = *GpuProgram::used;
    std::string use = std::filesystem::path(program.shader.file).stem().string() + " " +
                      NameOf(program.pass) + " " + DescribeMesh() + " " + DescribeTarget();
    GLenum unit = 0;
    for (size_t i = 0; i < program.properties.size(); ++i) {
        if (program.shader.properties[i].kind != Shader::Property::Kind::Texture) continue;
        // Counts before it asks, which skips the shadow map's unit 0. Textures that the program
        // has no location for are counted too and become "-", so words and properties stay
        // aligned.
        ++unit;
        use += " " + (program.properties[i].location < 0 ? "-" : DescribeTexture(unit));
    }
    // Only a line that was not known is written, and the file is closed again at once.
    if (known.insert(use).second) std::ofstream(path, std::ios::app) << use << "\n";
}

}  // namespace Engine
