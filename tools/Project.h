#pragma once

#include "engine/core/Application.h"

#include <filesystem>
#include <string>

/// A file or folder of the game, such as art/tracks.json, wherever the tool is called.
inline std::filesystem::path InProject(const std::string& path) {
    return Engine::Application::Options().assetsFolder.parent_path() / path;
}

/// The file of a level, which is named by its id, such as zone1-01, or by the file itself.
inline std::filesystem::path LevelFile(const std::string& level) {
    for (const auto& folder :
         {InProject("assets/data/Levels/Data"), InProject("assets/data/Levels/Built/Data")})
        if (const auto file = folder / (level + ".data.qrux"); exists(file)) return file;
    return level;
}
