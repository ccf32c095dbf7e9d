#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <string_view>
#include <utility>

namespace Engine {

namespace Detail {

/// Whether an enum has a name for a value: the compiler writes any other as "(Icon)15".
template <auto value>
consteval bool HasName() {
    const std::string_view text = __PRETTY_FUNCTION__;
    const char next = text[text.rfind(')') + 1];
    return next < '0' || next > '9';
}

/// Of an enum that counts from 0, and has at least so many.
template <class Enum, size_t least = 0>
consteval size_t CountEnumerators() {
    if constexpr (HasName<static_cast<Enum>(least)>())
        return CountEnumerators<Enum, least + 1>();
    else
        return least;
}

void AnEnumeratorHasNoValue();  // not constexpr: the compiler stops at a call, and names it

}  // namespace Detail

/// Something for each enumerator of an enum that counts from 0. A list of constants names the enumerator
/// before each, and does not compile without all of them:
///
///     constexpr PerEnumerator<Medal, const char*> colours{{Medal::Gold, "sun"}, {Medal::Silver, "chalk"}};
template <class Enum, class Value>
class PerEnumerator : public std::array<Value, Detail::CountEnumerators<Enum>()> {
    using Values = std::array<Value, Detail::CountEnumerators<Enum>()>;

public:
    constexpr PerEnumerator() : Values{} {}
    consteval PerEnumerator(std::initializer_list<std::pair<Enum, Value>> list) : Values{} {
        for (size_t i = 0; i < this->size(); ++i) {
            const auto* const found =
                std::ranges::find(list, static_cast<Enum>(i), &std::pair<Enum, Value>::first);
            if (found == list.end()) Detail::AnEnumeratorHasNoValue();
            (*this)[found->first] = found->second;
        }
    }

    constexpr Value& operator[](Enum key) { return Values::operator[](static_cast<size_t>(key)); }
    constexpr const Value& operator[](Enum key) const { return Values::operator[](static_cast<size_t>(key)); }
};

}  // namespace Engine
