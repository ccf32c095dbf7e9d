#pragma once

#include <string>

namespace Engine {

/// What the maker calls the device that the program runs on: the same text on all devices of a kind.
const std::string& DeviceModel();

/// Gives the program memory in large pages, and keeps what it frees for what it needs next. Call it before
/// anything else.
void PrepareMemory();

}  // namespace Engine
