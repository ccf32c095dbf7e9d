#pragma once

#include <stdexcept>

namespace Engine {

/// Data or a text that is not what it should be.
struct FormatError : std::runtime_error {
    using runtime_error::runtime_error;
};

}  // namespace Engine
