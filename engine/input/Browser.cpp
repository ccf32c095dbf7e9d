/*
 * Opens a page through SDL and logs a warning when that cannot be done.
 */
#include "engine/input/Browser.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"

#include <cstdlib>
#include <sstream>

#include <SDL.h>
#ifdef __linux__
#include <unistd.h>
#endif

namespace Engine {

namespace {

// What opens pages on Linux tells nobody when it is missing.
bool HasOpener() {
#ifdef __linux__
    const char* const path = std::getenv("PATH");
    // A missing PATH counts as an empty one, which has no folders and so no opener.
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access((folder + "/xdg-open").c_str(), X_OK) == 0) return true;
    return false;
#else
    return true;
#endif
}

}  // namespace

bool Browser::Open(const std::string& address) {
    Log::Info("Opening " + address);
    // The order matters: a headless run counts as success before anything is searched for or
    // opened. SDL_OpenURL gives 0 for success.
    if (Application::Current().options.isHeadless || (HasOpener() && SDL_OpenURL(address.c_str()) == 0))
        return true;
    Log::Warning("There is no browser for " + address);
    return false;
}

}  // namespace Engine
