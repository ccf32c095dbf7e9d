/*
 * Picks the folder from XDG_DATA_HOME, else from HOME.
 */
#include "engine/core/DataHome.h"

#include <cstdlib>
#include <stdexcept>

namespace Engine {

std::filesystem::path DataHome(const std::string& program) {
    // The XDG standard has relative paths ignored; an empty value fails the same test.
    if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && *folder == '/')
        return std::filesystem::path(folder) / program;
    if (const char* home = std::getenv("HOME"); home && *home)
        return std::filesystem::path(home) / ".local/share" / program;
    throw std::runtime_error("there is no home folder; name a folder with --data");
}

}  // namespace Engine
