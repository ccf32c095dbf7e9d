#pragma once

#include <string>

namespace Engine {

/// The player's browser.
namespace Browser {

/// Shows a page in it. False when there is no browser; without a window nothing opens.
bool Open(const std::string& address);

}  // namespace Browser
}  // namespace Engine
