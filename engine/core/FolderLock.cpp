#include "engine/core/FolderLock.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Engine {

FolderLock::FolderLock(const std::filesystem::path& folder) {
    const auto fail = [&](int error) {
        throw std::filesystem::filesystem_error("Cannot use", folder,
                                                std::error_code(error, std::generic_category()));
    };
    create_directories(folder);
    if (access(folder.c_str(), W_OK | X_OK) != 0) fail(errno);
    descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) fail(errno);
    if (flock(descriptor, LOCK_EX | LOCK_NB) == 0) return;
    const int error = errno;
    close(descriptor);
    fail(error == EWOULDBLOCK ? EBUSY : error);
}

FolderLock::~FolderLock() {
    close(descriptor);
}

}  // namespace Engine
