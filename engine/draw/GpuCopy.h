#pragma once

#include <memory>

namespace Engine {

/// What the graphics card keeps of a mesh, a texture or a shader. It is made when the thing is first drawn
/// and is never shared by copies of it.
class GpuCopy {
public:
    GpuCopy() = default;
    GpuCopy(const GpuCopy&) {}
    GpuCopy& operator=(const GpuCopy&) {
        content.reset();
        return *this;
    }

    std::shared_ptr<void> content;
};

}  // namespace Engine
