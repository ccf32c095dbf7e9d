#pragma once

#include "engine/core/Application.h"

#include <functional>
#include <iterator>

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

}  // namespace Draw
