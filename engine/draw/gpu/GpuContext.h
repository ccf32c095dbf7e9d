#pragma once

#include <atomic>
#include <cstdint>

namespace Engine {

/// Which connection to the graphics card is open. What was made on an earlier one is gone with it.
struct GpuContext {
    /// Counts the connections; 0 while there is none. Other threads may ask whether there is one.
    static inline std::atomic<uint32_t> current = 0;

    /// Whether a graphics card draws, and not the processor in its place.
    static bool hasCard();
};

/// The name that OpenGL gives to a thing, which is deleted with its owner.
class GpuName {
public:
    using Delete = void (*)(unsigned name);

    GpuName() = default;
    GpuName(unsigned newName, Delete function) : name(newName), remove(function) {}
    GpuName(GpuName&& other) noexcept { *this = static_cast<GpuName&&>(other); }
    GpuName& operator=(GpuName&& other) noexcept;
    ~GpuName();

    operator unsigned() const { return name; }
    bool isCurrent() const { return name != 0 && context == GpuContext::current; }

private:
    unsigned name = 0;
    Delete remove = nullptr;
    uint32_t context = GpuContext::current;
};

}  // namespace Engine
