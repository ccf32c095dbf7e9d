#include "engine/core/Files.h"
#include "tests/Programs.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include <gtest/gtest.h>

// It is linked of fewer parts than the other programs, see CMakeLists.txt.
TEST(ServerTool, AnswersUntilItIsInterrupted) {
    const TemporaryFolder folder;
    const std::string command =
        "echo $$; exec " + ProgramPath("tool-server") + " --port 0 --data " + folder.path.string();
    FILE* const output = popen(command.c_str(), "r");
    int process = 0;
    ASSERT_EQ(std::fscanf(output, "%d", &process), 1);
    char word[100]{};
    while (std::fscanf(output, "%99s", word) == 1 && !std::string_view(word).starts_with("http")) {
    }
    EXPECT_FALSE(TestClient(word).SignIn().userId.empty());

    const std::filesystem::path file = folder.path / BackEnd::Server::ownerFile;
    EXPECT_EQ(status(file).permissions(), std::filesystem::perms(0600));
    TestClient owner("");
    std::ifstream(file) >> owner.url >> owner.ownerPassword;
    EXPECT_EQ(owner.url, word);
    EXPECT_NE(owner.Exchange("reports/"), "");
    kill(process, SIGINT);
    EXPECT_EQ(pclose(output), 0);
}

TEST(ServerTool, TellsItsUseWhereItHasNoSource) {
    const TemporaryFolder folder;
    const std::string there = folder.path / "there",
                      install = ProgramPath("tool-server") + " --install " + there;
    ASSERT_EQ(std::system(install.c_str()), 0);
    FILE* const output = popen((there + "/qrux-server --port 2>&1").c_str(), "r");
    char line[200]{};
    EXPECT_TRUE(std::fgets(line, sizeof line, output));
    EXPECT_TRUE(std::string_view(line).starts_with("usage: qrux-server [--port N]")) << line;
    pclose(output);
}

TEST(ServerTool, AnUpdateBringsNewValuesButLeavesThoseOfTheOwner) {
    const TemporaryFolder folder;
    const std::string install = ProgramPath("tool-server") + " --install " + folder.path.string();
    const auto file = folder.path / "assets/data/RemoteConfiguration.json";
    const auto update = [&] {
        EXPECT_EQ(std::system(install.c_str()), 0);
        return Engine::ReadFile(file);
    };
    const std::string shipped = update(), other = "{ \"daily_goals_reset_time\": \"12:00:00\" }";
    const auto time = last_write_time(file);
    std::ofstream(file) << other;
    last_write_time(file, time);  // so an older version has brought it
    EXPECT_EQ(update(), shipped);

    std::ofstream(file) << other;
    EXPECT_EQ(update(), other);
    EXPECT_EQ(update(), other);
}
