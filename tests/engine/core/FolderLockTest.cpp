#include "engine/core/FolderLock.h"
#include "tests/TemporaryFolder.h"

#include <optional>

#include <gtest/gtest.h>

using namespace Engine;

TEST(FolderLockTest, OneAtATimeHasAFolder) {
    const TemporaryFolder folder;
    std::optional<FolderLock> first(std::in_place, folder.path / "new");
    try {
        const FolderLock second(folder.path / "new");
        FAIL();
    } catch (const std::filesystem::filesystem_error& error) {
        EXPECT_EQ(error.code(), std::errc::device_or_resource_busy);
    }
    first.reset();
    EXPECT_NO_THROW(FolderLock(folder.path / "new"));
}
