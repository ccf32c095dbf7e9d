#pragma once

#include <string>

namespace Engine {

/// The player's browser.
namespace Browser {

/// Shows a page in it. Without a window nothing opens.
void Open(const std::string& address);

}  // namespace Browser
}  // namespace Engine
