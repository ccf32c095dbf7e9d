/*
 * Checks that a folder can be locked once at a time, that a lock frees it when it ends, and that a
 * failure names the path at fault. The second test needs a user without rights, so it does its
 * work in child processes.
 */
#include "engine/core/FolderLock.h"
#include "tests/TemporaryFolder.h"

#include <fstream>
#include <optional>

#include <gtest/gtest.h>
#include <unistd.h>

using namespace Engine;

TEST(FolderLockTest, OneAtATimeHasAFolder) {
    const TemporaryFolder folder;
    // An optional, so that the lock can be given up in the middle of the test.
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

// Such as after a start as another user, who left things of his own.
TEST(FolderLockTest, NamesWhatCannotBeUsed) {
    using std::filesystem::perms;
    const TemporaryFolder folder;
    const auto player = folder.path / "player", file = player / "file";
    create_directories(player / "locked");
    for (const auto& open : {folder.path, player}) permissions(open, perms::all);
    permissions(player / "locked",
                perms::owner_read | perms::owner_exec | perms::others_read | perms::others_exec);
    // Runs in the child process of EXPECT_EXIT, so the changed user and folder end with it. It
    // exits with 0 for the right culprit, 1 if nothing was thrown, 2 if the user can't be changed
    // and 3 for another path.
    const auto use = [&](const std::string& culprit) {
        current_path(folder.path);                           // others may not come here from above
        if (geteuid() == 0 && setuid(65534) != 0) _exit(2);  // root may write everywhere
        try {
            const FolderLock lock(".");
        } catch (const std::filesystem::filesystem_error& error) {
            _exit(error.path1().lexically_normal() == culprit ? 0 : 3);
        }
        _exit(1);
    };
    EXPECT_EXIT(use("player/locked"), testing::ExitedWithCode(0), "");
    // Out of the way, so that the file is the only thing left to complain about.
    remove(player / "locked");
    std::ofstream(file) << "of somebody else";
    permissions(file, perms::none);
    EXPECT_EXIT(use("player/file"), testing::ExitedWithCode(0), "");
    EXPECT_THROW(FolderLock("/dev/null/player"), std::filesystem::filesystem_error);
}
