#pragma once

#include <filesystem>
#include <string>

/// The path of a program that was built together with this one.
inline std::string ProgramPath(const std::string& name) {
    return std::filesystem::read_symlink("/proc/self/exe").replace_filename(name);
}
