#pragma once

#include <string>
#include <typeinfo>

namespace Engine {

/// The name of a class with its namespaces: "Engine::Scene".
std::string TypeName(const std::type_info& type);
template <class T>
std::string TypeName() {
    return TypeName(typeid(T));
}

/// The name without the namespaces and classes around it: "Scene".
std::string ShortTypeName(const std::type_info& type);
template <class T>
std::string ShortTypeName() {
    return ShortTypeName(typeid(T));
}

}  // namespace Engine
