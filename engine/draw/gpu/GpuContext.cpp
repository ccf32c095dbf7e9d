/*
 * Tells a graphics card from drawing in software, and passes OpenGL names between owners so that
 * one owner at a time deletes them.
 */
#include "engine/draw/gpu/GpuContext.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include <epoxy/gl.h>

namespace Engine {

bool GpuContext::hasCard() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    constexpr std::array<std::string_view, 4> others{"llvmpipe", "softpipe", "SwiftShader", "GDI Generic"};
    return std::ranges::none_of(others, [&](auto name) { return renderer.find(name) != renderer.npos; });
}

GpuName& GpuName::operator=(GpuName&& other) noexcept {
    std::swap(name, other.name);
    std::swap(remove, other.remove);
    std::swap(context, other.context);
    return *this;
}

GpuName::~GpuName() {
    // On a later connection the same number may belong to another thing, so an old name is left
    // alone.
    if (isCurrent()) remove(name);
}

}  // namespace Engine
