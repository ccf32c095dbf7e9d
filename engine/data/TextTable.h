#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Engine {

/// Texts by name, from a file of the assets folder with one "name = text" to a line. Lines that begin with
/// "#" are remarks; "\n" in a text stands for a line break.
class TextTable {
public:
    static constexpr std::string_view assetFiles = "*.txt";
    /// Raises a FormatError for a line of another form and for a name that is there twice.
    static std::shared_ptr<TextTable> LoadAsset(const std::string& file);

    /// None when there is no such name.
    const std::string* Find(std::string_view name) const;

private:
    std::unordered_map<std::string, std::string> byName;
};

}  // namespace Engine
