#include "tests/TemporaryFolder.h"

#include <chrono>
#include <csignal>
#include <random>
#include <sstream>
#include <thread>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Runs the program that saves without pause, kills it some time after its first number and returns all that
// it printed.
std::vector<int> SaveAndKill(const std::string& folder, std::chrono::milliseconds time) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("No pipe");
    const pid_t process = fork();
    if (process == 0) {
        dup2(ends[1], STDOUT_FILENO);
        execl(QRUX_BINARIES "/tool-saves", "tool-saves", folder.c_str(), nullptr);
        _exit(127);
    }
    close(ends[1]);
    std::string text(1, ' ');
    EXPECT_EQ(read(ends[0], text.data(), 1), 1);
    std::this_thread::sleep_for(time);
    kill(process, SIGKILL);
    int status = 0;
    waitpid(process, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status)) << "The program ended by itself";

    char block[4096];
    for (ssize_t count; (count = read(ends[0], block, sizeof block)) > 0;)
        text.append(block, static_cast<size_t>(count));
    close(ends[0]);
    std::istringstream lines(text);
    return {std::istream_iterator<int>(lines), {}};
}

}  // namespace

TEST(SafeSavingTest, AKillAtAnyMomentLosesNothingThatWasSaved) {
    const TemporaryFolder folder;
    std::mt19937 random(std::random_device{}());
    int lastSaved = 0;
    for (int run = 0; run < 60; ++run) {
        const std::vector<int> numbers = SaveAndKill(folder.path, std::chrono::milliseconds(random() % 100));
        ASSERT_FALSE(numbers.empty());
        ASSERT_GE(numbers.front(), lastSaved);
        lastSaved = numbers.back();
    }
    EXPECT_GT(lastSaved, 60);

    const std::filesystem::directory_iterator leftBehind(folder.path / "QuorvexTemp");
    EXPECT_LE(std::distance(begin(leftBehind), end(leftBehind)), 1);  // of the last kill
}
