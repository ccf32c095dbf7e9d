#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/gpu/GpuContext.h"
#include "engine/math/Colour.h"

#include <glm/vec2.hpp>

namespace Engine {

class GpuTexture;

/// Something on the graphics card that can be drawn into.
class GpuTarget {
public:
    /// A picture with depth. With several samples for each pixel its edges are smooth.
    GpuTarget(int width, int height, int samples);
    /// A texture made for it, or one of its smaller copies; or one layer of a texture of depths.
    GpuTarget(const GpuTexture& texture, int width, int height, int layer = 0);

    const int width, height;
    const int samples = 1;  ///< as they were asked for; a card may have fewer

    /// Draws into it from now on, into all of it or into a rectangle of pixels that may reach beyond it.
    void Use() const { Use(0, 0, width, height); }
    void Use(int x, int y, int areaWidth, int areaHeight) const;
    /// Changes only the pixels from one corner up to another until the next Use.
    static void Limit(const glm::ivec2& from, const glm::ivec2& to);
    static void Clear(const Colour& colour);
    static void ClearDepth();
    void CopyTo(const GpuTarget& other) const;
    void CopyDepthTo(const GpuTarget& other, const glm::ivec2& from, const glm::ivec2& to) const;
    void CopyToWindow(int windowWidth, int windowHeight) const;
    Image Read() const;
    /// Waits until the card has drawn everything.
    static void Finish();

private:
    GpuName frame, colours, depths;
};

}  // namespace Engine
