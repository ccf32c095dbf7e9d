/*
 * Turns the compiler's type names into readable ones; ShortTypeName cuts down what TypeName
 * returns.
 */
#include "engine/data/TypeName.h"

#include <cstdlib>
#include <memory>

#include <cxxabi.h>

namespace Engine {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    // __cxa_demangle allocates with malloc, hence std::free; it returns null for a name it cannot
    // read, and the raw name is used.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return name ? name.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
    const std::string name = TypeName(type);
    const size_t arguments = name.find('<');  // Cached<Shop::Offer> is a Cached, not an Offer>
    const size_t colon = name.rfind("::", arguments);
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}  // namespace Engine
