#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/enumerators.hpp>

namespace Engine {

/// A value of a described enum and its name.
struct Enumerator {
    std::string_view name;
    int64_t value;
};

namespace Detail {

template <template <class...> class List, class... Descriptors>
const std::vector<Enumerator>& MakeEnumerators(List<Descriptors...>) {
    static const std::vector<Enumerator> all{
        {Descriptors::name, static_cast<int64_t>(Descriptors::value)}...};
    return all;
}

std::string NameOf(const std::vector<Enumerator>& all, int64_t value);
std::optional<int64_t> Parse(const std::vector<Enumerator>& all, std::string_view name);

}  // namespace Detail

/// The names and values of an enum in the order of its description.
template <class Enum>
const std::vector<Enumerator>& EnumeratorsOf() {
    return Detail::MakeEnumerators(boost::describe::describe_enumerators<Enum>());
}

/// All values of an enum in the order of its description.
template <class Enum>
const std::vector<Enum>& ValuesOf() {
    static const std::vector<Enum> values = [] {
        std::vector<Enum> result;
        for (const Enumerator& entry : EnumeratorsOf<Enum>())
            result.push_back(static_cast<Enum>(entry.value));
        return result;
    }();
    return values;
}

/// The name of a value; its number when it has no name.
template <class Enum>
std::string NameOf(Enum value) {
    return Detail::NameOf(EnumeratorsOf<Enum>(), static_cast<int64_t>(value));
}

/// The value of a name, which must match in case.
template <class Enum>
std::optional<Enum> ParseEnum(std::string_view name) {
    const auto value = Detail::Parse(EnumeratorsOf<Enum>(), name);
    return value ? std::optional(static_cast<Enum>(*value)) : std::nullopt;
}

}  // namespace Engine
