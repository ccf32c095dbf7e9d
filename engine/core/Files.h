#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

/// The whole content of a file. Raises std::filesystem::filesystem_error.
std::string ReadFile(const std::filesystem::path& path);

/// Gives a file new content such that a crash leaves the old or the new one, never none: writes a temporary
/// file, brings it to the disk and renames it over the target. Only the owner can read the result. Creates
/// the folder when it is missing. Raises std::filesystem::filesystem_error and leaves no temporary file. The
/// temporary file stands beside the target unless another folder of the same file system is given.
void ReplaceFile(const std::filesystem::path& path, std::string_view content,
                 const std::filesystem::path& temporaryFolder = {});

/// How the names of those temporary files end, so that those of a crash can be found.
inline constexpr std::string_view temporaryFileEnding = ".tmp";

}  // namespace Engine
