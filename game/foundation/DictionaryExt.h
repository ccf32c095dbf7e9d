#pragma once

#include "engine/data/FormatError.h"
#include "game/foundation/StringExt.h"

#include <stdexcept>
#include <string>
#include <type_traits>

namespace DictionaryExt {

/// Reads the text under a key as a T: an int, a 64-bit integer, a float, a double or the text itself. A
/// missing key raises std::out_of_range, a text that is no such number an Engine::FormatError.
template <class T, class Map>
T GetValue(const Map& dictionary, const std::string& key) {
    const auto found = dictionary.find(key);
    if (found == dictionary.end()) throw std::out_of_range("There is no \"" + key + '"');
    const std::string& text = found->second;
    if constexpr (std::is_same_v<T, int>) return StringExt::ToInt(text);
    if constexpr (std::is_same_v<T, int64_t>) return StringExt::ToLong(text);
    if constexpr (std::is_same_v<T, float>) return StringExt::ToFloat(text);
    if constexpr (std::is_same_v<T, double>) return StringExt::ToDouble(text);
    if constexpr (std::is_same_v<T, std::string>) return text;
    if constexpr (std::is_same_v<T, bool>) {
        if (text != "True" && text != "False")
            throw Engine::FormatError('"' + text + "\" is not True or False");
        return text == "True";
    }
}

/// The same with a value for a missing key.
template <class T, class Map>
T GetValue(const Map& dictionary, const std::string& key, const T& defVal) {
    return dictionary.find(key) == dictionary.end() ? defVal : GetValue<T>(dictionary, key);
}

}  // namespace DictionaryExt
