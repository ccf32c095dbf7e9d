#pragma once

#include <cstdint>
#include <stdexcept>

namespace Engine {

/// What a Ref can point at: scene objects and components. Removing one ends all references to it at once,
/// while its memory stays until the end of the frame, so that a function may remove its own object.
class Removable {
public:
    Removable(const Removable&) = delete;
    Removable& operator=(const Removable&) = delete;
    virtual ~Removable();

    /// Whether removal has taken effect: every Ref reads as none from then on.
    bool isRemoved() const { return !IsAlive(slot, generation); }

protected:
    Removable();
    void EndReferences();

private:
    template <class T>
    friend class Ref;

    static bool IsAlive(uint32_t slot, uint32_t generation);

    uint32_t slot;
    uint32_t generation;
};

/// Using a reference that reads as none. The frame loop logs it and goes on with the next component.
struct EmptyReference : std::logic_error {
    EmptyReference() : logic_error("A reference to a removed or missing object was used") {}
};

/// A reference that owns nothing: it reads as none as soon as its object is removed and never dangles.
/// Converts to a plain pointer, which is good for use at once, not for keeping.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : pointer(object) {
        if (!object) return;
        const Removable& base = *object;
        slot = base.slot;
        generation = base.generation;
    }
    Ref(T& object) : Ref(&object) {}

    T* get() const { return pointer && Removable::IsAlive(slot, generation) ? pointer : nullptr; }
    operator T*() const { return get(); }
    T& operator*() const {
        if (T* object = get()) return *object;
        throw EmptyReference();
    }
    T* operator->() const { return &**this; }

private:
    T* pointer = nullptr;
    uint32_t slot = 0;
    uint32_t generation = 0;
};

}  // namespace Engine
