#pragma once

#include "engine/core/SceneObject.h"

#include <string>
#include <string_view>

/// Acts as a player does: finds what is on the screen, and touches and types. Everything raises a
/// std::runtime_error when there is no such thing, or when something else lies over it.
namespace Hand {

/// An active object by the end of its path: "Menu/Start" is an object Start on a Menu, wherever that is.
Engine::SceneObject& Find(std::string_view path);
template <class T>
T& Find(std::string_view path) {
    return *Find(path).Find<T>();
}

/// Presses and lets go in the middle of a control, with the mouse or another finger.
void Click(std::string_view path, int finger = 0);
void Click(Engine::SceneObject& control);
/// The same where a text stands.
void ClickText(std::string_view text);
void Type(std::string text);

}  // namespace Hand
