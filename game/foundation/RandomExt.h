#pragma once

#include "engine/core/Application.h"
#include "engine/data/Enum.h"
#include "engine/math/Colour.h"

#include <string>
#include <vector>

/// Random values from the generator that the whole game shares.
namespace RandomExt {

/// One of the items; std::out_of_range when there are none.
template <class T>
const T& Element(const std::vector<T>& list) {
    const int index = Engine::Application::Current().random.Int(0, static_cast<int>(list.size()));
    return list.at(static_cast<size_t>(index));
}

/// One of the values of a described enum.
template <class T>
T Enum() {
    return Element(Engine::ValuesOf<T>());
}

bool boolValue();
/// True in so many of 100 cases.
bool Percent(int percent);
/// True in this fraction of all cases.
bool Percent(float fraction);
/// An opaque colour.
Engine::Colour color();
/// So many hexadecimal digits that nobody can foretell. They do not come from that generator, which begins
/// each fast run with the same numbers.
std::string Digits(size_t count);
/// Drawn once for each installation of the game.
std::string DeviceIdentifier();
/// A text that is used nowhere else and is safe in a file name.
std::string UUID();

}  // namespace RandomExt
