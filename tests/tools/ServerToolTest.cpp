#include "tests/Programs.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <csignal>
#include <cstdio>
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
