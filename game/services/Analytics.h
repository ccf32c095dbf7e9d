#pragma once

#include <string_view>

/// How the game is used. No service collects it, so it stands in the log alone.
namespace Analytics {

/// A stage of the start, with what went wrong in it.
void StartupEvent(std::string_view action, std::string_view error = {});

}  // namespace Analytics
