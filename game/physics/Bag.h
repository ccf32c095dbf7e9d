#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace VerletPhysics {

/// Items in no order, so that one can be taken out without moving the others up.
template <class T>
class Bag {
public:
    void Add(T item) { items.push_back(std::move(item)); }

    /// Takes out the one that was added last of all that are equal to the item.
    void Remove(const T& item) {
        const auto found = std::find(items.rbegin(), items.rend(), item);
        if (found != items.rend()) RemoveAt(static_cast<size_t>(items.rend() - found) - 1);
    }
    void RemoveAt(size_t index) {
        if (index + 1 < items.size()) items[index] = std::move(items.back());
        items.pop_back();
    }

    T& operator[](size_t index) { return items[index]; }
    size_t Count() const { return items.size(); }

private:
    std::vector<T> items;
};

}  // namespace VerletPhysics
