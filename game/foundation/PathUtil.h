#pragma once

#include <filesystem>
#include <string>
#include <string_view>

/// Where the program's files lie.
namespace Utils::PathUtil {

/// The folder of all that is kept. A program that was given none has one for as long as it runs.
std::filesystem::path SavePath();
/// The folder, which exists, for files that may go at any time. It lies in the save folder, so that renaming
/// into place never crosses file systems.
std::filesystem::path TempPath();
/// The read-only data that comes with the program.
std::filesystem::path StreamingAssetsPath();

/// Turns an id from outside (of a user, a level, a leaderboard) into the name of a file or folder: characters
/// that file systems give a meaning become "_", like the "|" in the ids of leaderboards. Raises
/// std::invalid_argument for an id that still names nothing of its own: an empty one, ".", ".." or one that
/// is too long. Everything from outside that names a file goes through here.
std::string FileNameOf(std::string_view id);

/// For a path from Windows: where Linux finds the same file on the same machine. C:\Data\x is /mnt/c/Data/x.
std::string ToLinuxFriendlyPath(std::string path);

}  // namespace Utils::PathUtil
