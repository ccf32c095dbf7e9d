#include "engine/draw/gpu/GpuContext.h"

#include <utility>

namespace Engine {

GpuName& GpuName::operator=(GpuName&& other) noexcept {
    std::swap(name, other.name);
    std::swap(remove, other.remove);
    std::swap(context, other.context);
    return *this;
}

GpuName::~GpuName() {
    if (isCurrent()) remove(name);
}

}  // namespace Engine
