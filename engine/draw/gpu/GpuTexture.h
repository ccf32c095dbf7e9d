#pragma once

#include "engine/draw/gpu/GpuContext.h"

namespace Engine {

class Texture;

/// A texture on the graphics card.
class GpuTexture {
public:
    /// The card's copy of a texture, sent there when it is missing or old.
    static const GpuTexture& Of(const Texture& texture);
    /// The same, but for a picture that will cover all of it: nothing is sent.
    static const GpuTexture& CanvasOf(const Texture& texture);

    /// An empty one that pictures are drawn into. Those of depths have two layers and repeat.
    enum class Format { Colour, Depth };
    GpuTexture(int width, int height, Format format);

    void Bind(int unit) const;

    const GpuName name;
    const Format format;

private:
    static const GpuTexture& Of(const Texture& texture, bool isCanvas);
    GpuTexture();
    void Send(const Texture& texture, bool isCanvas) const;
};

}  // namespace Engine
