#pragma once

#include <initializer_list>
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>

namespace Engine {

/// A map that keeps the order in which its keys were added, also through JSON. Works like std::map, but finds
/// a key at once however large it is. An element stays where it is until it is erased.
template <class Key, class Value>
class OrderedMap {
    using Elements = std::list<std::pair<const Key, Value>>;

public:
    /// What keys are looked up by: any kind of text for text keys.
    using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, Key>;
    using key_type = Key;
    using mapped_type = Value;
    using value_type = typename Elements::value_type;
    using iterator = typename Elements::iterator;
    using const_iterator = typename Elements::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> values) {
        for (const auto& [key, value] : values) (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other) : elements(other.elements) {
        for (auto element = elements.begin(); element != elements.end(); ++element)
            index.emplace(element->first, element);
    }
    OrderedMap(OrderedMap&& other) noexcept { Swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        Swap(other);
        return *this;
    }

    iterator begin() { return elements.begin(); }
    iterator end() { return elements.end(); }
    const_iterator begin() const { return elements.begin(); }
    const_iterator end() const { return elements.end(); }
    size_t size() const { return elements.size(); }
    bool empty() const { return elements.empty(); }

    bool contains(const Lookup& key) const { return index.contains(key); }
    iterator find(const Lookup& key) {
        const auto found = index.find(key);
        return found == index.end() ? elements.end() : found->second;
    }
    const_iterator find(const Lookup& key) const { return const_cast<OrderedMap&>(*this).find(key); }

    /// The value of a key; a missing one raises std::out_of_range.
    Value& at(const Lookup& key) {
        const auto found = find(key);
        if (found == end()) throw std::out_of_range("The map lacks this key");
        return found->second;
    }
    const Value& at(const Lookup& key) const { return const_cast<OrderedMap&>(*this).at(key); }

    /// The value of a key, which is added at the end when it is missing.
    Value& operator[](const Lookup& key) {
        if (const auto found = find(key); found != end()) return found->second;
        elements.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::tuple<>());
        index.emplace(elements.back().first, std::prev(elements.end()));
        return elements.back().second;
    }

    /// Returns the element behind the erased one.
    iterator erase(const_iterator element) {
        index.erase(element->first);
        return elements.erase(element);
    }
    bool erase(const Lookup& key) {
        const auto found = find(key);
        if (found == end()) return false;
        erase(found);
        return true;
    }
    void clear() {
        index.clear();
        elements.clear();
    }

    /// Whether both hold the same elements in the same order.
    bool operator==(const OrderedMap& other) const { return elements == other.elements; }

private:
    void Swap(OrderedMap& other) noexcept {
        elements.swap(other.elements);
        index.swap(other.index);
    }

    Elements elements;
    std::unordered_map<Lookup, iterator> index;
};

}  // namespace Engine
