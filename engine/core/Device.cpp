#include "engine/core/Device.h"

#include <cstdint>
#include <cstdlib>
#include <fstream>

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

const std::string& Engine::DeviceModel() {
    static const std::string model = [] {
        std::string name;
        std::getline(std::ifstream("/sys/class/dmi/id/product_name"), name);
        return name.empty() ? "PC" : name;
    }();
    return model;
}

// Pictures come and go all the time, and the system clears new memory page by page while a frame waits for
// it. With this the longest frame of a race, its first, took 60 ms of the processor in place of 83 (medians
// of ten starts), and 90 seconds of menus and races asked for 1,600 new pages in place of 31,000.
void Engine::PrepareMemory() {
    constexpr int largestBlock = 32 << 20, heap = 256 << 20;  // bytes
    mallopt(M_MMAP_THRESHOLD, largestBlock);
    mallopt(M_TRIM_THRESHOLD, heap);
    mallopt(M_TOP_PAD, heap);
    void* const block = std::malloc(largestBlock / 2);  // makes the heap grow
    constexpr uintptr_t page = 2 << 20;
    const uintptr_t begin = (reinterpret_cast<uintptr_t>(block) + page - 1) / page * page;
    const auto end = reinterpret_cast<uintptr_t>(sbrk(0));
    if (begin < end) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
    std::free(block);
}
