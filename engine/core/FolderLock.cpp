/*
 * Holds an flock on the folder's own descriptor, so no lock file is needed; the lock lasts as long
 * as that descriptor stays open.
 */
#include "engine/core/FolderLock.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Engine {
namespace {

[[noreturn]] void Fail(const std::filesystem::path& path, int error) {
    throw std::filesystem::filesystem_error("Cannot use", path,
                                            std::error_code(error, std::generic_category()));
}

void RequireWritable(const std::filesystem::path& folder) {
    if (access(folder.c_str(), R_OK | W_OK | X_OK) != 0) Fail(folder, errno);
}

// Whoever has once started the program as another user has things of that one here.
void RequireOwn(const std::filesystem::path& folder) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        // Folders need full access, files only reading; other errors, such as ENOENT for a
        // dangling link, are passed over.
        if (entry.is_directory())
            RequireWritable(entry);
        else if (access(entry.path().c_str(), R_OK) != 0 && errno == EACCES)
            Fail(entry.path(), errno);
    }
}

}  // namespace

FolderLock::FolderLock(const std::filesystem::path& folder) {
    create_directories(folder);
    RequireWritable(folder);
    // O_CLOEXEC keeps started programs from inheriting the descriptor and with it the lock.
    descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) Fail(folder, errno);
    try {
        // LOCK_NB fails at once instead of waiting; EBUSY is what compares equal to
        // device_or_resource_busy.
        if (flock(descriptor, LOCK_EX | LOCK_NB) != 0) Fail(folder, errno == EWOULDBLOCK ? EBUSY : errno);
        RequireOwn(folder);
    } catch (...) {
        // The destructor does not run when the constructor throws.
        close(descriptor);
        throw;
    }
}

FolderLock::~FolderLock() {
    close(descriptor);
}

}  // namespace Engine
