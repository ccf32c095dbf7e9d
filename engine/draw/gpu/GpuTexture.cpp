/*
 * Keeps the card's copy of a Texture in the texture itself, and makes empty textures for drawing
 * into. Of makes the copy anew when there is none or its name is no longer current, and sends the
 * content when isSent is false. Making and sending go through the workbench unit, which leaves the
 * bindings of the other units alone.
 */
#include "engine/draw/gpu/GpuTexture.h"

#include "engine/draw/Texture.h"

#include <utility>

#include <epoxy/gl.h>
#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace Engine {
namespace {

GLenum KindOf(GpuTexture::Format format) {
    return format == GpuTexture::Format::Depth ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
}

constexpr int workbench = 15;  // a unit that nothing draws from

// The first binding fixes for good whether a name is a plain texture or an array. The name stays
// bound, and the constructor for empty textures relies on that.
GpuName MakeName(GpuTexture::Format format) {
    glActiveTexture(GL_TEXTURE0 + workbench);
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(KindOf(format), name);
    return {name, [](GLuint old) { glDeleteTextures(1, &old); }};
}

void SetFilter(GLenum kind, GLint smaller, GLint edge) {
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, edge);
}

// Rounds down but never below 1: 6 by 4 becomes 3 by 2, then 1 by 1.
glm::ivec2 Half(const glm::ivec2& size) {
    return glm::max(size / 2, 1);
}

}  // namespace

const GpuTexture& GpuTexture::Of(const Texture& texture) {
    return Of(texture, false);
}

const GpuTexture& GpuTexture::CanvasOf(const Texture& texture) {
    return Of(texture, true);
}

const GpuTexture& GpuTexture::Of(const Texture& texture, bool isCanvas) {
    auto& content = texture.gpu.content;
    if (!content || !static_cast<GpuTexture*>(content.get())->name.isCurrent()) {
        content = std::shared_ptr<GpuTexture>(new GpuTexture);
        // A new copy holds no pixels, even if the texture had been sent to the one before.
        texture.isSent = false;
    }
    const GpuTexture& card = *static_cast<GpuTexture*>(content.get());
    // The exchange marks the texture as sent and gives the old mark. CanvasOf sets it as well, so
    // a later Of does not write the image over what was drawn.
    if (!std::exchange(texture.isSent, true)) card.Send(texture, isCanvas);
    return card;
}

GpuTexture::GpuTexture() : name(MakeName(Format::Colour)), format(Format::Colour) {}

void GpuTexture::Send(const Texture& texture, bool isCanvas) const {
    Bind(workbench);
    SetFilter(GL_TEXTURE_2D, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR,
              texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    const auto send = [&](int level, const glm::ivec2& size, const void* pixels) {
        // Pictures are stored as sRGB, so shaders read them as linear light; data are read
        // unchanged.
        glTexImage2D(GL_TEXTURE_2D, level, texture.isData() ? GL_RGBA8 : GL_SRGB8_ALPHA8, size.x, size.y, 0,
                     GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    };
    glm::ivec2 size(texture.image().width(), texture.image().height());
    send(0, size, isCanvas ? nullptr : texture.image().data().data());
    if (!isCanvas) texture.MakeMipmaps();
    // The levels must go down to 1 by 1, or the texture is incomplete for its mipmap filter. Level
    // 1 comes from mipmaps[0]. A canvas only gets storage, so its mipmaps are not looked at.
    for (int level = 1; texture.hasMipmaps && size != glm::ivec2(1); ++level) {
        size = Half(size);
        send(level, size, isCanvas ? nullptr : texture.mipmaps[static_cast<size_t>(level) - 1].data().data());
    }
    // The card has them now; another Send makes them again.
    texture.mipmaps = {};
}

// The name is made before the member format is set, so it has to use the parameter.
GpuTexture::GpuTexture(int width, int height, Format content) : name(MakeName(content)), format(content) {
    const GLenum kind = KindOf(format);
    if (format == Format::Colour) {
        SetFilter(kind, GL_LINEAR, GL_CLAMP_TO_EDGE);
        glTexImage2D(kind, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    } else {
        SetFilter(kind, GL_LINEAR, GL_REPEAT);
        glTexImage3D(kind, 0, GL_DEPTH_COMPONENT24, width, height, 2, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT,
                     nullptr);
        // Reading it compares with a distance and gives the lit share of the four nearest pixels.
        glTexParameteri(kind, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    }
}

void GpuTexture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(KindOf(format), name);
}

}  // namespace Engine
