#pragma once

#include "engine/core/Scene.h"

#include <string_view>

namespace Engine {

namespace Detail {

template <class T>
inline Ref<T> service;

SceneObject& MakeFromTemplate(std::string_view path);

}  // namespace Detail

/// The component of a type that the whole program shares, if somebody has asked for it already.
template <class T>
T* FindService() {
    return Detail::service<T>;
}

/// The same for everybody who needs it: found in the open scenes, or made when there is none. A class that
/// names a template, `static constexpr std::string_view templatePath`, is made from that.
template <class T>
T& Service() {
    Ref<T>& service = Detail::service<T>;
    if (!service) service = FindInScenes<T>();
    if (!service) {
        if constexpr (requires { T::templatePath; })
            service = Detail::MakeFromTemplate(T::templatePath).template FindInChildren<T>(true);
        else
            service = Application::Current().helper().object().Add<T>();
    }
    return *service;
}

}  // namespace Engine
