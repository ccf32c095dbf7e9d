#pragma once

#include <string>

namespace Engine {

/// A piece of JSON inside a described value. It is written and read as it stands, for those who learn only
/// later what it holds.
struct JsonText {
    std::string text = "null";

    bool operator==(const JsonText&) const = default;
};

}  // namespace Engine
