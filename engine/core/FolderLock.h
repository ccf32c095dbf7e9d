#pragma once

#include <filesystem>

namespace Engine {

/// Keeps a folder to one program at a time, for as long as it exists; also a program that crashes lets go.
class FolderLock {
public:
    /// Makes the folder when it is missing. Raises a std::filesystem::filesystem_error that names what cannot
    /// be used, this folder or something in it; with std::errc::device_or_resource_busy when another program
    /// holds it.
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int descriptor;
};

}  // namespace Engine
