/*
 * Makes framebuffers that are drawn into, copied and read back. Both constructors leave their new
 * frame bound, so what is attached after MakeFrame lands in it and CheckFrame tests the same one.
 * Limit, Clear and ClearDepth act on whatever frame is bound, so they need a Use before them. The
 * copies change the bound frames and switch the scissor test off, so drawing needs another Use
 * after them.
 */
#include "engine/draw/gpu/GpuTarget.h"

#include "engine/draw/gpu/GpuTexture.h"

#include <algorithm>
#include <stdexcept>

#include <epoxy/gl.h>

namespace Engine {
namespace {

GpuName MakeFrame() {
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    glBindFramebuffer(GL_FRAMEBUFFER, name);
    return {name, [](GLuint old) { glDeleteFramebuffers(1, &old); }};
}

// Attaches its storage to the frame that is bound, so MakeFrame must have run before. One sample
// or fewer asks for plain storage; more are cut to what the card offers, so 8 become 4 where 4 is
// the most.
GpuName MakeLayer(GLenum attachment, GLenum format, int width, int height, int samples) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? std::min(most, samples) : 0, format,
                                     width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, name);
    return {name, [](GLuint old) { glDeleteRenderbuffers(1, &old); }};
}

void CheckFrame() {
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error("The graphics card cannot draw into a picture of its own");
}

}  // namespace

// Members are made in the order in which the class declares them: the sizes and samples first,
// then the frame, then the layers that need all of these.
GpuTarget::GpuTarget(int pictureWidth, int pictureHeight, int pictureSamples)
    : width(pictureWidth),
      height(pictureHeight),
      samples(pictureSamples),
      frame(MakeFrame()),
      colours(MakeLayer(GL_COLOR_ATTACHMENT0, GL_RGBA8, width, height, samples)),
      depths(MakeLayer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, width, height, samples)) {
    CheckFrame();
}

GpuTarget::GpuTarget(const GpuTexture& texture, int textureWidth, int textureHeight, int layer)
    : width(textureWidth), height(textureHeight), frame(MakeFrame()) {
    if (texture.format == GpuTexture::Format::Colour) {
        // Here the layer is a mipmap level; in the other branch it is an index into the array,
        // always at level 0.
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name, layer);
    } else {
        glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, texture.name, 0, layer);
        const GLenum none = GL_NONE;
        // No colours are attached, and a frame that still names a colour buffer can count as
        // incomplete.
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    CheckFrame();
}

void GpuTarget::Use(int x, int y, int areaWidth, int areaHeight) const {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(x, y, areaWidth, areaHeight);
    glScissor(x, y, areaWidth, areaHeight);
    // The viewport does not hold back glClear; only the scissor keeps a clear inside the area.
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_FRAMEBUFFER_SRGB);  // textures of colours take light, as they always do on phones
}

void GpuTarget::Limit(const glm::ivec2& from, const glm::ivec2& to) {
    glScissor(from.x, from.y, to.x - from.x, to.y - from.y);
}

void GpuTarget::Clear(const Colour& colour) {
    // The colour is multiplied by its alpha: red 1 with alpha 0.5 is stored as 0.5 and 0.5.
    glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GpuTarget::ClearDepth() {
    // glClear obeys the depth mask, so it would do nothing after a draw that had switched depth
    // writing off.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void GpuTarget::CopyTo(const GpuTarget& other) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.frame);
    // Blits obey the scissor too, and would lose what lies outside the last area.
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GpuTarget::CopyDepthTo(const GpuTarget& other, const glm::ivec2& from, const glm::ivec2& to) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.frame);
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(from.x, from.y, to.x, to.y, from.x, from.y, to.x, to.y, GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
}

void GpuTarget::CopyToWindow(int windowWidth, int windowHeight) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    // The values are to arrive as they are stored, not encoded once more for a window with sRGB
    // colours.
    glDisable(GL_FRAMEBUFFER_SRGB);
    glBlitFramebuffer(0, 0, width, height, 0, 0, windowWidth, windowHeight, GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

Image GpuTarget::Read() const {
    Image image(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    // The rows come bottom first. The frame must have one sample for each pixel, as glReadPixels
    // refuses others.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.data().data());
    return image;
}

void GpuTarget::Finish() {
    glFinish();
}

}  // namespace Engine
