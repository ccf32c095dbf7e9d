#include "engine/draw/gpu/GpuTexture.h"

#include "engine/draw/Texture.h"

#include <utility>

#include <epoxy/gl.h>

namespace Engine {
namespace {

GLenum KindOf(GpuTexture::Format format) {
    return format == GpuTexture::Format::Depth ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D;
}

constexpr int workbench = 15;  // a unit that nothing draws from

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
        texture.isSent = false;
    }
    const GpuTexture& card = *static_cast<GpuTexture*>(content.get());
    if (!std::exchange(texture.isSent, true)) card.Send(texture, isCanvas);
    return card;
}

GpuTexture::GpuTexture() : name(MakeName(Format::Colour)), format(Format::Colour) {}

void GpuTexture::Send(const Texture& texture, bool isCanvas) const {
    Bind(workbench);
    SetFilter(GL_TEXTURE_2D, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR,
              texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    const auto send = [&](int level, const Image& image) {
        glTexImage2D(GL_TEXTURE_2D, level, texture.isData ? GL_RGBA8 : GL_SRGB8_ALPHA8, image.width(),
                     image.height(), 0, GL_RGBA, GL_UNSIGNED_BYTE, isCanvas ? nullptr : image.data().data());
        return image.width() > 1 || image.height() > 1;
    };
    // Some drivers take half a second for what these loops do in some milliseconds.
    if (send(0, texture.image()) && texture.hasMipmaps && !isCanvas) {
        Image smaller = texture.image().Halved(texture.isData);
        for (int level = 1; send(level, smaller); ++level) smaller = smaller.Halved(texture.isData);
    }
}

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

void GpuTexture::MakeMipmaps() const {
    Bind(1);
    glGenerateMipmap(GL_TEXTURE_2D);
}

}  // namespace Engine
