#pragma once

#include "engine/draw/Image.h"
#include "engine/draw/gpu/GpuContext.h"
#include "engine/math/Colour.h"

namespace Engine {

class GpuTexture;

/// Something on the graphics card that can be drawn into.
class GpuTarget {
public:
    /// A picture with depth, whose edges are smooth.
    GpuTarget(int width, int height);
    /// A texture made for it, of colours or of depth.
    GpuTarget(const GpuTexture& texture, int width, int height);

    const int width, height;

    /// Draws into it from now on, into all of it or into a rectangle of pixels that may reach beyond it.
    void Use() const { Use(0, 0, width, height); }
    void Use(int x, int y, int areaWidth, int areaHeight) const;
    static void Clear(const Colour& colour);
    static void ClearDepth();
    void CopyTo(const GpuTarget& other) const;
    void CopyToWindow(int windowWidth, int windowHeight) const;
    Image Read() const;

private:
    GpuName frame, colours, depths;
};

}  // namespace Engine
