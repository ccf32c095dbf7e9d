#pragma once

#include "engine/core/Application.h"

#include <functional>
#include <iterator>
#include <string_view>
#include <utility>

/// How chance decides about rewards. All draw from the generator that the whole game shares.
namespace Draw {

/// From 0 to 100, both included.
inline float Percent() {
    return Engine::Application::Current().random.Float(0, 100);
}

/// Whether something happens that does so in this percentage of all cases.
inline bool Happens(double chance) {
    return Percent() <= chance;
}

/// One of the entries, each with its chance in percent; none when they add up to less than 100 and the draw
/// lies behind them all.
template <class Entries, class Chance>
auto Weighted(const Entries& entries, Chance chance) -> decltype(&*std::begin(entries)) {
    double rest = Percent();
    for (const auto& entry : entries)
        if ((rest -= std::invoke(chance, entry)) <= 0) return &entry;
    return nullptr;
}

/// Makes draws that come out alike for the same name, on every device. Those that follow know nothing of it.
template <class Function>
auto AlwaysFor(std::string_view name, Function draw) {
    uint64_t seed = 14695981039346656037u;  // FNV-1a
    for (const char byte : name) seed = (seed ^ static_cast<uint8_t>(byte)) * 1099511628211u;
    Engine::Random& random = Engine::Application::Current().random;
    const Engine::Random before = std::exchange(random, Engine::Random(seed));
    auto drawn = draw();
    random = before;
    return drawn;
}

}  // namespace Draw
