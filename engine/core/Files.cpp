/*
 * Reads files whole and replaces them so that whoever opens the path finds the old content or the
 * new, not a part. ReplaceFile has WriteTemporaryFile put the content on the disk under another
 * name, then MovePath renames that over the target. MovePath and RemovePath first call the
 * function in beforeFileChange, if there is one, while KeepCopy renames without it.
 */
#include "engine/core/Files.h"

#include "engine/core/Log.h"

#include <cerrno>
#include <cstdlib>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Engine {
namespace {

[[noreturn]] void Raise(const char* what, const std::filesystem::path& path, int error) {
    throw std::filesystem::filesystem_error(what, path, std::error_code(error, std::generic_category()));
}

// A file descriptor that is closed at the end of its scope.
struct OpenFile {
    int descriptor;
    ~OpenFile() {
        // Negative when opening failed; the destructor runs then too, as Raise leaves the scope.
        if (descriptor >= 0) close(descriptor);
    }
};

void WriteAll(int descriptor, std::string_view content, const std::filesystem::path& path) {
    while (!content.empty()) {
        const ssize_t count = write(descriptor, content.data(), content.size());
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Raise("Cannot write", path, errno);
        // write may take only a part: 4096 of 10000 bytes leave 5904 for the next round.
        content.remove_prefix(static_cast<size_t>(count));
    }
}

void Announce() {
    if (beforeFileChange()) beforeFileChange()();
}

}  // namespace

std::function<void()>& beforeFileChange() {
    static std::function<void()> watcher;
    return watcher;
}

std::function<void()>& afterLastFrame() {
    static std::function<void()> work;
    return work;
}

std::function<void(const std::filesystem::path& path, std::string content)>& saveWithFrame() {
    static std::function<void(const std::filesystem::path&, std::string)> saver;
    return saver;
}

std::string ReadFile(const std::filesystem::path& path) {
    const OpenFile file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.descriptor < 0) Raise("Cannot open", path, errno);
    struct stat status;
    std::string content;
    // Only a hint: the loop reads until the end, so a file that grows or states size 0, as in
    // /proc, still comes whole.
    if (fstat(file.descriptor, &status) == 0) content.reserve(static_cast<size_t>(status.st_size));
    char block[65536];
    for (;;) {
        const ssize_t count = read(file.descriptor, block, sizeof block);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Raise("Cannot read", path, errno);
        if (count == 0) return content;
        content.append(block, static_cast<size_t>(count));
    }
}

void ReplaceFile(const std::filesystem::path& path, std::string_view content,
                 const std::filesystem::path& temporaryFolder) {
    // The temporary folder must be on the target's file system, because rename cannot cross to
    // another.
    const auto temporary =
        WriteTemporaryFile(path, content, temporaryFolder.empty() ? path.parent_path() : temporaryFolder);
    try {
        MovePath(temporary, path);
    } catch (...) {
        unlink(temporary.c_str());
        throw;
    }
}

std::filesystem::path WriteTemporaryFile(const std::filesystem::path& target, std::string_view content,
                                         const std::filesystem::path& folder) {
    for (const auto& place : {target.parent_path(), folder})
        if (!place.empty()) std::filesystem::create_directories(place);
    // mkostemps replaces the six X in place, so that temporary then holds the real name; the
    // length of the ending tells it where they are.
    std::string temporary =
        (folder / target.filename()).string() + ".XXXXXX" + std::string(temporaryFileEnding);
    const OpenFile file{mkostemps(temporary.data(), static_cast<int>(temporaryFileEnding.size()),
                                  O_CLOEXEC)};  // readable by the owner alone
    if (file.descriptor < 0) Raise("Cannot create", temporary, errno);
    try {
        WriteAll(file.descriptor, content, temporary);
        // Before the rename: otherwise a power cut could leave the target's name on content that
        // never reached the disk.
        if (fsync(file.descriptor) != 0) Raise("Cannot write", temporary, errno);
    } catch (...) {
        unlink(temporary.c_str());
        throw;
    }
    return temporary;
}

void CopyContent(const std::filesystem::path& from, const std::filesystem::path& to) {
    const OpenFile file{open(to.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
    if (file.descriptor < 0) Raise("Cannot create", to, errno);
    // The source is read after the target was emptied, so the two must be different files.
    WriteAll(file.descriptor, ReadFile(from), to);
}

std::filesystem::path CopyOf(const std::filesystem::path& path) {
    return path.string() + ".last";
}

// A link would be damaged together with the file.
void KeepCopy(const std::filesystem::path& path, const std::filesystem::path& copy) {
    // Filled under another name first, so that a failed copy leaves the previous one as it was.
    const std::filesystem::path temporary = copy.string() + std::string(temporaryFileEnding);
    try {
        CopyContent(path, temporary);
        std::filesystem::rename(temporary, copy);
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

void MovePath(const std::filesystem::path& from, const std::filesystem::path& to) {
    Announce();
    std::filesystem::rename(from, to);
}

bool RemovePath(const std::filesystem::path& path) {
    Announce();
    // False when there was nothing to remove; the change has been announced even so.
    return std::filesystem::remove(path);
}

}  // namespace Engine
