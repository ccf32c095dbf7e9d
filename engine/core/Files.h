#pragma once

#include <filesystem>
#include <functional>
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

/// The first half of that: brings the content to the disk under a name of its own in a folder of the same
/// file system, and returns where. Who moves it over the target later makes the change.
std::filesystem::path WriteTemporaryFile(const std::filesystem::path& target, std::string_view content,
                                         const std::filesystem::path& folder);

/// Gives a file the content of another one. Nobody waits for the disk, but where it is full this raises
/// std::filesystem::filesystem_error, which the library's own function does not always do.
void CopyContent(const std::filesystem::path& from, const std::filesystem::path& to);

/// Moves a file, or a folder with all that is in it, over any file of that name.
void MovePath(const std::filesystem::path& from, const std::filesystem::path& to);
/// Removes a file or an empty folder. Returns whether there was one.
bool RemovePath(const std::filesystem::path& path);

/// Called before each change that the functions above make. A test can set it, to see what a power failure
/// would leave at any moment; therefore nobody else changes files that have to last.
std::function<void()>& beforeFileChange();
/// Called when there may never be another frame: as soon as everybody knows of a pause, and as the last thing
/// that a program does. Who holds back changes of files makes them then.
std::function<void()>& afterLastFrame();

/// Saves a file together with all else that this frame changes. Who holds back changes sets it; when nobody
/// does, a file is replaced at once.
std::function<void(const std::filesystem::path& path, std::string content)>& saveWithFrame();

/// The name of the copy that stands beside a file which nobody could give back.
std::filesystem::path CopyOf(const std::filesystem::path& path);
/// Gives a file that has been brought to the disk a copy, for the day when it is damaged. Nobody waits for
/// the disk again: a power failure leaves the copy of before or this one, and the file itself anyway. So when
/// there is no room for a copy, only the log tells.
void KeepCopy(const std::filesystem::path& path, const std::filesystem::path& copy);

/// How the names of those temporary files end, so that those of a crash can be found.
inline constexpr std::string_view temporaryFileEnding = ".tmp";

}  // namespace Engine
