#pragma once

#include "engine/core/FrameLoop.h"

#include <type_traits>

namespace Engine {

template <class T>
std::unique_ptr<T> SceneObject::MakeComponent() {
    static_assert(std::is_base_of_v<Component, T>);
    // The type of &T::OnFrame names the class that declares it: another than Component means overridden.
    constexpr auto bit = [](bool isOverridden, FrameLoop::Hook hook) {
        return isOverridden ? 1u << static_cast<unsigned>(hook) : 0u;
    };
    using Base = void (Component::*)();
    auto component = std::make_unique<T>();
    component->hooks = bit(!std::is_same_v<decltype(&T::OnFirstFrame), Base>, FrameLoop::Hook::FirstFrame) |
                       bit(!std::is_same_v<decltype(&T::OnFixedStep), Base>, FrameLoop::Hook::FixedStep) |
                       bit(!std::is_same_v<decltype(&T::OnFrame), Base>, FrameLoop::Hook::Frame) |
                       bit(!std::is_same_v<decltype(&T::OnLateFrame), Base>, FrameLoop::Hook::LateFrame);
    return component;
}

template <class T>
T* SceneObject::Find() const {
    for (const auto& component : ownComponents)
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
T* SceneObject::FindInParents() const {
    for (const SceneObject* object = this; object; object = object->parentObject)
        if (T* found = object->Find<T>()) return found;
    return nullptr;
}

template <class T>
T* SceneObject::FindInChildren(bool includeInactive) const {
    if (!includeInactive && !active) return nullptr;
    if (T* found = Find<T>()) return found;
    for (const auto& child : ownChildren)
        if (T* found = child->FindInChildren<T>(includeInactive)) return found;
    return nullptr;
}

template <class T, class Function>
void SceneObject::ForEach(Function function, bool includeInactive) const {
    if (!includeInactive && !active) return;
    for (size_t i = 0; i < ownComponents.size(); ++i)
        if (T* found = dynamic_cast<T*>(ownComponents[i].get())) function(*found);
    for (size_t i = 0; i < ownChildren.size(); ++i) ownChildren[i]->ForEach<T>(function, includeInactive);
}

}  // namespace Engine
