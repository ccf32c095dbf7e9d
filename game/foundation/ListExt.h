#pragma once

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "game/foundation/RandomExt.h"

#include <algorithm>
#include <concepts>
#include <string>
#include <utility>
#include <vector>

namespace ListExt {

/// Puts the items into a random order.
template <class T>
void Randomize(std::vector<T>& list) {
    for (size_t n = list.size(); n > 1;) {
        const int index = Engine::Application::Current().random.Int(0, static_cast<int>(n));
        std::swap(list[static_cast<size_t>(index)], list[--n]);
    }
}

/// One of the items; std::out_of_range when there are none.
template <class T>
const T& RandomEntry(const std::vector<T>& list) {
    return RandomExt::Element(list);
}

/// The middle item, the upper one of two; a new T for an empty list. With `sort` the list is sorted first.
template <class T>
T Median(std::vector<T>& list, bool sort) {
    if (sort) std::sort(list.begin(), list.end());
    return list.empty() ? T() : list[list.size() / 2];
}
/// The same in the order of a value that a function gives for each item. The list stays as it is.
template <class T, std::invocable<const T&> Value>
T Median(std::vector<T> list, Value value) {
    std::ranges::stable_sort(list, {}, value);
    return Median(list, false);
}

/// "[1, 2, 3]"
template <class T>
std::string ToString(const std::vector<T>& list) {
    std::string text;
    for (const T& item : list) text += Engine::Format(text.empty() ? "{0}" : ", {0}", item);
    return "[" + text + "]";
}

}  // namespace ListExt
