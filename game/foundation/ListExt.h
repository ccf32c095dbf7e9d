#pragma once

#include "game/foundation/RandomExt.h"

#include <algorithm>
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

}  // namespace ListExt
