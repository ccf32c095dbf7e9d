#pragma once

#include <string>

namespace Engine {

/// What the maker calls the device that the program runs on: the same text on all devices of a kind.
const std::string& DeviceModel();

}  // namespace Engine
