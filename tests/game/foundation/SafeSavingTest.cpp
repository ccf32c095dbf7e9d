/*
 * Runs tool-saves as a program of its own on a temporary folder, sends the number it prints to a
 * file, and checks that number and the files left behind.
 */
#include "engine/core/Files.h"
#include "tests/Programs.h"
#include "tests/TemporaryFolder.h"

#include <cstdlib>

#include <gtest/gtest.h>

TEST(SafeSavingTest, AKillAtAnyMomentLosesNothingThatWasSaved) {
    const TemporaryFolder folder;
    const std::string saved = folder.path / "saved", data = folder.path / "data";
    // The printed number is worth reading only if the program ended with status 0.
    ASSERT_EQ(std::system((ProgramPath("tool-saves") + " " + data + " > " + saved).c_str()), 0);
    EXPECT_GT(std::stoi(Engine::ReadFile(saved)), 60);

    // Of the last kill: two records and their journal.
    const std::filesystem::directory_iterator leftBehind(data + "/QuorvexTemp");
    EXPECT_LE(std::distance(begin(leftBehind), end(leftBehind)), 3);
}
