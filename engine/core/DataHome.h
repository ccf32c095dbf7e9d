#pragma once

#include <filesystem>
#include <string>

namespace Engine {

/// The usual folder for the files that a program keeps for whoever has started it, such as
/// "~/.local/share/qrux". Raises a std::runtime_error for who has no home.
std::filesystem::path DataHome(const std::string& program);

}  // namespace Engine
