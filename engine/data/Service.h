#pragma once

#include "engine/core/PerRun.h"
#include "engine/core/Scene.h"

#include <string_view>
#include <type_traits>

namespace Engine {

namespace Detail {

template <class T>
inline Ref<T> service;

SceneObject& MakeFromTemplate(std::string_view path);
/// Lives for the whole run.
SceneObject& HelperObject();

}  // namespace Detail

/// The component of a type that the whole program shares, if somebody has asked for it already.
template <class T>
T* FindService() {
    return Detail::service<T>;
}

/// What there is one of, for everybody who needs it: `Service<EventSystem>().SwitchOff()`. It is made when
/// somebody first asks for it, and each run of the program has its own.
/// - A component is found in the open scenes, or added to the program's helper when there is none. A class
///   that names a template, `static constexpr std::string_view templatePath`, is made from that.
/// - Any other class only needs a constructor without arguments.
template <class T>
T& Service() {
    if constexpr (std::is_base_of_v<Component, T>) {
        Ref<T>& service = Detail::service<T>;
        if (!service) service = FindInScenes<T>();
        if (!service) {
            if constexpr (requires { T::templatePath; })
                service = Detail::MakeFromTemplate(T::templatePath).template FindInChildren<T>(true);
            else
                service = Detail::HelperObject().Add<T>();
        }
        return *service;
    } else {
        static PerRun<T> service;
        return *service;
    }
}

}  // namespace Engine
