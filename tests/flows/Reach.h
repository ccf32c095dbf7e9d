#pragma once

#include <string>
#include <vector>

namespace Engine {
class Control;
class SceneObject;
}  // namespace Engine

/// Everything that a finger could press now.
std::vector<Engine::Control*> FindControls();
std::string PathOf(const Engine::SceneObject& object);

/// What of it nobody comes to who only has arrows, one line for each. Buttons with keys of their own count as
/// reached, and so does what lies over a race, where arrows steer.
std::vector<std::string> FindOutOfReach();
