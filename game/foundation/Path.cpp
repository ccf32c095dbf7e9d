#include "game/foundation/Path.h"

#include "engine/core/Files.h"
#include "game/foundation/FileUtil.h"

#include <chrono>

namespace Utils {

namespace fs = std::filesystem;

fs::path Path::safePath() const {
    fs::create_directories(dir);
    return unsafePath();
}

bool Path::Exists() const {
    return filename ? fs::is_regular_file(unsafePath()) : fs::is_directory(dir);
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
    FileUtil::FinishSaves();
    if (saved.isRejected()) throw std::runtime_error(saved.failure().message);
}

std::string Path::ReadData() const {
    FileUtil::FinishSaves();
    return Engine::ReadFile(unsafePath());
}

void Path::Move(const Path& newPath) const {
    FileUtil::FinishSaves();
    if (!Exists()) return;
    if (filename)
        fs::rename(unsafePath(), newPath.WithFileName(newPath.filename.value_or(*filename)).safePath());
    else
        fs::rename(dir, newPath.dir);
}

void Path::Delete() const {
    FileUtil::FinishSaves();
    if (filename) fs::remove(unsafePath());
    DeleteFolder(false);
}

void Path::DeleteFolder(bool deleteContent) const {
    FileUtil::FinishSaves();
    if (fs::is_directory(dir) && (deleteContent || fs::is_empty(dir))) fs::remove_all(dir);
}

}  // namespace Utils
