#include "engine/input/Browser.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"

#include <SDL.h>

namespace Engine {

bool Browser::Open(const std::string& address) {
    Log::Info("Opening " + address);
    if (Application::Current().options.isHeadless || SDL_OpenURL(address.c_str()) == 0) return true;
    Log::Warning("There is no browser for " + address);
    return false;
}

}  // namespace Engine
