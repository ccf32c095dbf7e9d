#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

namespace Engine {

/// Small settings by key, kept in one file. Changes reach the file with Save.
class Preferences {
public:
    /// Reads the file; a missing or unreadable one gives no settings.
    void Load(const std::filesystem::path& file);
    void Save();

    bool Has(std::string_view key) const { return values.contains(key); }
    int GetInt(std::string_view key, int defaultValue = 0) const;
    std::string GetText(std::string_view key, std::string_view defaultValue = {}) const;
    void SetInt(std::string_view key, int value);
    void SetText(std::string_view key, std::string_view value);
    void Remove(std::string_view key);

private:
    std::filesystem::path path;
    std::map<std::string, std::string, std::less<>> values;  ///< by key, each behind its type's letter
};

}  // namespace Engine
