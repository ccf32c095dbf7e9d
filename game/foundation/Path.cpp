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
    if (filename) return FileUtil::FindUnsaved(unsafePath()) || fs::is_regular_file(unsafePath());
    FileUtil::FinishSaves(dir);
    return fs::is_directory(dir);
}

Engine::DateTime Path::lastWriteTimeUtc() const {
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
    FileUtil::FinishSaves(unsafePath());
    if (saved.isRejected()) throw std::runtime_error(saved.failure().message);
}

std::string Path::ReadData() const {
    const std::string* unsaved = FileUtil::FindUnsaved(unsafePath());
    return unsaved ? *unsaved : Engine::ReadFile(unsafePath());
}

void Path::Move(const Path& newPath) const {
    const Path target =
        filename ? newPath.WithFileName(newPath.filename.value_or(*filename)) : newPath.AsDir();
    FileUtil::FinishSaves(unsafePath());
    FileUtil::FinishSaves(target.unsafePath());
    FileUtil::MoveFailedSaves(unsafePath(), target.unsafePath());
    if (!Exists()) return;
    if (filename) target.CreateFolder();
    Engine::MovePath(unsafePath(), target.unsafePath());
}

void Path::Delete() const {
    FileUtil::FinishSaves(unsafePath());
    FileUtil::ForgetFailedSaves(unsafePath());
    if (filename) Engine::RemovePath(unsafePath());
    DeleteFolder(false);
}

void Path::DeleteFolder(bool deleteContent) const {
    FileUtil::FinishSaves(dir);
    if (fs::is_directory(dir) && (deleteContent || fs::is_empty(dir))) fs::remove_all(dir);
}

}  // namespace Utils
