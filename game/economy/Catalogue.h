#pragma once

#include "engine/data/FormatError.h"
#include "engine/data/Service.h"
#include "game/economy/Wallet.h"

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

/// The items of a design table: in the order of its lines, and by their ids.
template <class T>
class Catalogue {
public:
    /// Gives the id of a new item back. An empty one, or one that is there already, raises an
    /// Engine::FormatError.
    std::string NewId(std::string id) const {
        if (id.empty()) throw Engine::FormatError("The id is missing");
        if (index.contains(id)) throw Engine::FormatError("There are two of \"" + id + '"');
        return id;
    }
    void Add(T item) {
        index.emplace(item.id, items.size());
        items.push_back(std::move(item));
    }

    /// None when there is no such item.
    const T* Find(std::string_view id) const {
        const auto found = index.find(std::string(id));
        return found == index.end() ? nullptr : &items[found->second];
    }

    /// The items for which a condition holds.
    template <class Condition>
    std::vector<const T*> Where(Condition condition) const {
        std::vector<const T*> found;
        for (const T& item : items)
            if (std::invoke(condition, item)) found.push_back(&item);
        return found;
    }

    /// Those that the player has.
    std::vector<const T*> Owned() const {
        return Where(
            [](const T& item) { return Engine::Service<ZarvoNet::Qrux::Wallet>().OwnsItem(item.id); });
    }

    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    const T& operator[](size_t position) const { return items[position]; }

private:
    std::vector<T> items;
    std::unordered_map<std::string, size_t> index;
};
