#pragma once

#include "engine/core/DateTime.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Utils {

/// A folder, or a file in it.
struct Path {
    std::filesystem::path dir;
    std::optional<std::string> filename;  ///< none for the folder itself

    Path(std::filesystem::path folder, std::optional<std::string> file = std::nullopt)
        : dir(std::move(folder)), filename(std::move(file)) {}
    static Path FromFilepath(const std::filesystem::path& file) {
        return {file.parent_path(), file.filename()};
    }

    bool hasFile() const { return filename.has_value(); }
    /// In a folder that may be missing.
    std::filesystem::path unsafePath() const { return filename ? dir / *filename : dir; }
    void CreateFolder() const;

    template <class... Names>
    Path AppendDir(const Names&... names) const {
        return {(dir / ... / names)};
    }
    Path ParentDir() const { return {dir.parent_path()}; }
    Path WithFileName(std::string_view name) const { return {dir, std::string(name)}; }
    Path AsDir() const { return {dir}; }

    /// Also for a file that is still being saved.
    bool Exists() const;
    /// In UTC; never when it does not exist.
    Engine::DateTime lastWriteTimeUtc() const;

    // Whoever writes or reads waits for the disk; FileUtil holds nobody up. Files are moved and deleted as
    // they are saved: with all else that is asked for in the same frame.

    /// Saves the file like FileUtil::SaveFile, with all that waits; raises what went wrong.
    void WriteData(std::string_view bytes) const;
    std::string ReadData() const;
    /// Moves the file over any that is there, into a folder under its own name; or moves the folder. What
    /// does not exist is not moved.
    void Move(const Path& newPath) const;
    /// Deletes the file, and its folder when nothing else is in it.
    void Delete() const;
    void DeleteFolder(bool deleteContent) const;
};

}  // namespace Utils
