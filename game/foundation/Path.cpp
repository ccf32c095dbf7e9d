/*
 * Carries out file operations for a folder or a single file, on top of the saves and deletions
 * that FileUtil holds back. Questions about a file's existence or content go to these waiting
 * changes first and to the disk only when there are none. Methods that change something branch on
 * whether a filename is set.
 */
#include "game/foundation/Path.h"

#include "engine/core/Files.h"
#include "game/foundation/FileUtil.h"

#include <chrono>

namespace Utils {

namespace fs = std::filesystem;

void Path::CreateFolder() const {
    fs::create_directories(dir);
}

bool Path::Exists() const {
    // A folder in which FilesIn finds no file counts as missing, even if it is on the disk.
    if (!filename) return !FileUtil::FilesIn(dir).empty();
    const auto* unsaved = FileUtil::FindUnsaved(unsafePath());
    // A waiting entry without content stands for a deletion, so the file is gone although the disk
    // may still have it.
    return unsaved ? unsaved->has_value() : fs::is_regular_file(unsafePath());
}

Engine::DateTime Path::lastWriteTimeUtc() const {
    // The disk alone is asked here, so a waiting save does not show in the time yet.
    std::error_code error;
    const auto time = fs::last_write_time(unsafePath(), error);
    if (error) return {};
    const auto sinceEpoch = std::chrono::file_clock::to_sys(time).time_since_epoch();
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count();
    return Engine::DateTime::unixEpoch + Engine::TimeSpan::Milliseconds(milliseconds);
}

void Path::WriteData(std::string_view bytes) const {
    if (!filename) throw std::logic_error("Attempting to write data to a path with no file");
    const Engine::Promise<> saved = FileUtil::SaveFile(*this, std::string(bytes));
    // The promise is settled by finishing the saves; asked earlier, it could not yet tell of a
    // failure.
    FileUtil::FinishSaves();
    if (saved.isRejected()) throw std::runtime_error(saved.failure().message);
}

std::string Path::ReadData() const {
    const auto* unsaved = FileUtil::FindUnsaved(unsafePath());
    if (!unsaved) return Engine::ReadFile(unsafePath());
    if (!*unsaved) throw std::runtime_error("There is no " + unsafePath().string() + " any more");
    return **unsaved;
}

void Path::Move(const Path& newPath) const {
    if (!filename) {
        for (const Path& file : FileUtil::FilesIn(dir))
            FileUtil::SafeMoveFile(file,
                                   FromFilepath(newPath.dir / file.unsafePath().lexically_relative(dir)));
    } else if (Exists()) {
        // The content is taken before the deletion, after which ReadData would throw. Saving comes
        // last, so a move onto the same path ends with the file in place.
        std::string content = ReadData();
        FileUtil::SafeDeleteFile(*this);
        FileUtil::SaveFile(newPath.WithFileName(newPath.filename.value_or(*filename)), std::move(content));
    }
}

void Path::Delete() const {
    filename ? FileUtil::SafeDeleteFile(*this) : DeleteFolder(false);
}

void Path::DeleteFolder(bool deleteContent) const {
    if (deleteContent)
        for (const Path& file : FileUtil::FilesIn(dir)) FileUtil::SafeDeleteFile(file);
    // Removing a folder that still holds something fails, and the error code keeps that from
    // throwing.
    std::error_code isNotEmpty;
    fs::remove(dir, isNotEmpty);
}

}  // namespace Utils
