#include "engine/core/Ref.h"

#include <cassert>
#include <thread>
#include <vector>

namespace Engine {
namespace {

// The generation of each slot counts up when its object is removed, which ends all references to it.
struct Slots {
    std::vector<uint32_t> generations;
    std::vector<uint32_t> free;
    const std::thread::id thread = std::this_thread::get_id();
};

Slots& slots() {
    static Slots* instance = new Slots;  // outlives objects that are removed while the program ends
    assert(instance->thread == std::this_thread::get_id() && "work in the background touches no objects");
    return *instance;
}

}  // namespace

Removable::Removable() {
    Slots& all = slots();
    if (all.free.empty()) {
        all.free.push_back(static_cast<uint32_t>(all.generations.size()));
        all.generations.push_back(0);
    }
    slot = all.free.back();
    all.free.pop_back();
    generation = all.generations[slot];
}

Removable::~Removable() {
    EndReferences();
}

void Removable::EndReferences() {
    if (isRemoved()) return;
    Slots& all = slots();
    ++all.generations[slot];
    all.free.push_back(slot);
}

bool Removable::IsAlive(uint32_t slot, uint32_t generation) {
    return slots().generations[slot] == generation;
}

}  // namespace Engine
