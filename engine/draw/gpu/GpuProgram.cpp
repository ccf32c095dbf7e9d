/*
 * Builds OpenGL programs from shaders and sets the state and values that they draw with. Of makes
 * a program when a shader is first needed for a pass and keeps it with the shader until the
 * connection changes. Use has to come before SetPlace, SetFigure and SetProperty, since these
 * write to whichever program is in use. Larger blocks of values go through GpuValues instead and
 * reach programs by a binding number that both sides take from Kind.
 */
#include "engine/draw/gpu/GpuProgram.h"

#include "engine/data/PerEnumerator.h"
#include "engine/draw/Shader.h"

#include <stdexcept>

#include <epoxy/gl.h>
#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace Engine {
namespace {

GLuint Compile(const std::string& file, GLenum stage, const std::string& source) {
    const GLuint shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        char message[2048] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        // The driver's message is cut to what fits the buffer.
        throw std::runtime_error(file + " does not compile: " + message);
    }
    return shader;
}

struct Programs {
    PerEnumerator<GpuProgram::Pass, std::unique_ptr<GpuProgram>> byPass;
    uint32_t context = GpuContext::current;
};

}  // namespace

const GpuProgram& GpuProgram::Of(const Shader& shader, Pass pass) {
    auto& content = shader.gpu.content;
    // Programs of an earlier connection are useless now, so the whole set is replaced and filled
    // again on demand.
    if (!content || static_cast<Programs*>(content.get())->context != GpuContext::current)
        content = std::make_shared<Programs>();
    auto& program = static_cast<Programs*>(content.get())->byPass[pass];
    // If building throws, the entry stays empty and the next call tries again.
    if (!program) program.reset(new GpuProgram(shader, pass));
    return *program;
}

GpuProgram::GpuProgram(const Shader& itsShader, Pass itsPass)
    : program(glCreateProgram(), [](GLuint old) { glDeleteProgram(old); }), shader(itsShader), pass(itsPass) {
    // GLSL wants the version before all else, so the defines are added behind it and the shader's
    // source must not bring a version of its own.
    std::string version =
        epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\n";
    if (pass == Pass::FarPicture) version += "#define FAR\n";
    // Both stages come from one source, and VERTEX tells them apart. Shadows need only depth, so
    // their fragment stage is empty.
    const GLuint stages[] = {
        Compile(shader.file, GL_VERTEX_SHADER, version + "#define VERTEX\n" + shader.source),
        Compile(shader.file, GL_FRAGMENT_SHADER,
                version + (pass == Pass::Shadow ? "void main() {}" : shader.source))};
    for (const GLuint stage : stages) glAttachShader(program, stage);
    glLinkProgram(program);
    // An attached shader lives on until its program is deleted, so nothing is lost here.
    for (const GLuint stage : stages) glDeleteShader(stage);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char message[2048] = "";
        glGetProgramInfoLog(program, sizeof message, nullptr, message);
        throw std::runtime_error(shader.file + " does not link: " + message);
    }

    // A name that the linked program does not use gives -1, which OpenGL ignores when a value is
    // set.
    toWorldLocation = glGetUniformLocation(program, "toWorld");
    normalToWorldLocation = glGetUniformLocation(program, "normalToWorld");
    isFigureLocation = glGetUniformLocation(program, "isFigure");
    for (const Shader::Property& property : shader.properties) {
        const int location = glGetUniformLocation(program, property.name.c_str());
        // Unused properties are added too, so that an index into the shader's list fits this one.
        properties.push_back({location, property.kind == Shader::Property::Kind::Number ? 1 : 4});
    }
    for (const auto& [name, kind] :
         {std::pair("Frame", GpuValues::Kind::Frame), {"Bones", GpuValues::Kind::Bones}}) {
        const GLuint block = glGetUniformBlockIndex(program, name);
        if (block != GL_INVALID_INDEX) glUniformBlockBinding(program, block, static_cast<GLuint>(kind));
    }
    // glUniform1i writes to the program in use, so this one must be in use first.
    glUseProgram(program);
    glUniform1i(glGetUniformLocation(program, "shadowMap"), shadowMapUnit);
}

// OpenGL keeps its state from one program to the next, so everything that may differ is set each
// time, whether on or off.
void GpuProgram::Use() const {
    used = this;
    glUseProgram(program);
    const bool isForShadows = pass == Pass::Shadow;
    const auto set = [](GLenum ability, bool isOn) { isOn ? glEnable(ability) : glDisable(ability); };
    set(GL_DEPTH_TEST, shader.depth != Shader::Depth::Off);
    glDepthFunc(GL_LEQUAL);  // lets the sky be as far away as can be
    glDepthMask(shader.depth == Shader::Depth::Write);
    set(GL_CULL_FACE, !shader.isTwoSided && !isForShadows);
    glFrontFace(GL_CW);
    set(GL_POLYGON_OFFSET_FILL, isForShadows);  // else surfaces would shade themselves
    glPolygonOffset(2, 2);
    set(GL_BLEND, shader.blend != Shader::Blend::None);
    // With alpha 0.5, a colour of 0.8 over 0.3 gives 0.7 when added and 0.55 otherwise. Alpha
    // itself builds up as cover: 0.5 over 0.5 gives 0.75.
    glBlendFuncSeparate(GL_SRC_ALPHA, shader.blend == Shader::Blend::Add ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                        GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void GpuProgram::SetPlace(const glm::mat4& toWorld) const {
    glUniformMatrix4fv(toWorldLocation, 1, GL_FALSE, glm::value_ptr(toWorld));
    if (normalToWorldLocation < 0) return;
    // The inverse transpose keeps normals upright on surfaces that are stretched unevenly: where x
    // doubles, a normal's x is halved. The result need not have length 1, and a scale of 0 has no
    // inverse.
    const glm::mat3 turn = glm::inverseTranspose(glm::mat3(toWorld));
    glUniformMatrix3fv(normalToWorldLocation, 1, GL_FALSE, glm::value_ptr(turn));
}

void GpuProgram::SetFigure(bool isFigure) const {
    glUniform1i(isFigureLocation, isFigure);
}

void GpuProgram::SetProperty(int index, const Vector4& value) const {
    if (index < 0) return;
    const Property& property = properties[static_cast<size_t>(index)];
    // A single number travels in x, and the other three are ignored.
    if (property.size == 1)
        glUniform1f(property.location, value.x);
    else
        glUniform4fv(property.location, 1, glm::value_ptr(value));
}

void GpuProgram::SetProperty(int index, int textureUnit) const {
    // A sampler takes the number of the texture unit, not the name of the texture.
    if (index >= 0) glUniform1i(properties[static_cast<size_t>(index)].location, textureUnit);
}

GpuValues::GpuValues(Kind whichKind) : kind(whichKind) {
    GLuint name = 0;
    glGenBuffers(1, &name);
    buffer = {name, [](GLuint old) { glDeleteBuffers(1, &old); }};
}

void GpuValues::Set(const void* values, size_t size) const {
    glBindBuffer(GL_UNIFORM_BUFFER, buffer);
    // Replaces the whole content, so earlier draws keep the values they were given. The bytes must
    // be laid out as the block in the shader expects.
    glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(size), values, GL_DYNAMIC_DRAW);
    // The binding is shared by all programs, so the buffer set last for a kind is the one they
    // read.
    glBindBufferBase(GL_UNIFORM_BUFFER, static_cast<GLuint>(kind), buffer);
}

}  // namespace Engine
