#pragma once

#include "engine/core/Files.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

/// Protects short secrets that stand in files. The key lies in a file of its own, which only its owner can
/// read, so that whoever gets to see the other file learns nothing from it. Without the key all that it has
/// closed is lost, so it has a copy beside it, which takes its place when it is damaged.
class Seal {
public:
    explicit Seal(const std::filesystem::path& key) : keyFile(key), copyFile(CopyOf(key)) {}

    /// Makes the key when there is none.
    std::string Close(std::string_view secret) const;
    /// Raises a std::runtime_error when the text was changed or closed with another key.
    std::string Open(std::string_view sealed) const;
    /// Whether a text was made by Close.
    static bool isSealed(std::string_view text);

private:
    std::filesystem::path keyFile, copyFile;
};

}  // namespace Engine
