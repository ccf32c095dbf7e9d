#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

/// Protects short secrets that stand in files. The key lies in a file of its own, which only its owner can
/// read, so that whoever gets to see the other file learns nothing from it. Nothing can be opened without the
/// key, so a copy stays beside it and takes its place when it is damaged.
class Seal {
public:
    explicit Seal(std::filesystem::path key) : keyFile(std::move(key)) {}

    /// Makes the key when there is none.
    std::string Close(std::string_view secret) const;
    /// Raises a std::runtime_error when the text was changed or closed with another key.
    std::string Open(std::string_view sealed) const;
    /// Whether a text was made by Close.
    static bool isSealed(std::string_view text);

private:
    std::filesystem::path copy() const;
    /// Makes both files like the one that has just been of use.
    void Keep(const std::filesystem::path& key) const;

    std::filesystem::path keyFile;
};

}  // namespace Engine
