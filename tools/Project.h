#pragma once

#include "engine/core/Application.h"

#include <filesystem>
#include <string>

/// A file or folder of the game, such as art/tracks.json, wherever the tool is called.
inline std::filesystem::path InProject(const std::string& path) {
    return Engine::Application::Options().assetsFolder.parent_path() / path;
}
