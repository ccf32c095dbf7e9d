#include "game/services/Analytics.h"

#include "engine/core/Log.h"

#include <string>

void Analytics::StartupEvent(std::string_view action, std::string_view error) {
    constexpr size_t longestError = 100;
    std::string entry = "startup: " + std::string(action);
    if (!error.empty()) entry.append(": ").append(error.substr(0, longestError));
    Engine::Log::Info(entry);
}
