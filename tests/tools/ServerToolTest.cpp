/*
 * Starts the server tool as a real process and checks it from outside. One test talks to a running
 * server and interrupts it, the other installs it repeatedly into one folder. Both read what the
 * tool prints through a pipe, and pclose waits for its end and gives its status.
 */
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
    // The shell prints its process id and exec then puts the server in its place under the same
    // id, so the signal below reaches the server and not a shell around it.
    const std::string command =
        "echo $$; exec " + ProgramPath("tool-server") + " --port 0 --data " + folder.path.string();
    FILE* const output = popen(command.c_str(), "r");
    int process = 0;
    ASSERT_EQ(std::fscanf(output, "%d", &process), 1);
    char word[100]{};
    // Skips words until the server's URL, or until the output ends. The width of 99 leaves room
    // for the terminating zero.
    while (std::fscanf(output, "%99s", word) == 1 && !std::string_view(word).starts_with("http")) {
    }
    EXPECT_FALSE(TestClient(word).SignIn().userId.empty());

    const std::filesystem::path file = folder.path / BackEnd::Server::ownerFile;
    EXPECT_EQ(status(file).permissions(), std::filesystem::perms(0600));
    TestClient owner("");
    // The file holds the URL and then the password, separated by white space.
    std::ifstream(file) >> owner.url >> owner.ownerPassword;
    EXPECT_EQ(owner.url, word);
    EXPECT_NE(owner.Exchange("reports/"), "");
    kill(process, SIGINT);
    // A status of 0 means that the server ended by itself after the signal instead of being killed
    // by it.
    EXPECT_EQ(pclose(output), 0);
}

TEST(ServerTool, AnUpdateLeavesWhatIsThereAsItIs) {
    const TemporaryFolder folder;
    const auto program = folder.path / "qrux-server",
               values = folder.path / "assets/data/RemoteConfiguration.json";
    const auto run = [](const std::string& command) {
        FILE* const output = popen(command.c_str(), "r");
        std::string said(1000, ' ');
        // Keeps at most 1000 bytes and cuts the string to what was really read.
        said.resize(std::fread(said.data(), 1, said.size(), output));
        EXPECT_EQ(pclose(output), 0) << command;
        return said;
    };
    const std::string install = ProgramPath("tool-server") + " --install " + folder.path.string();
    const auto update = [&] { return run(install); };
    // As it was once installed, with values that the owner may have changed.
    Engine::ReplaceFile(program, "");
    Engine::ReplaceFile(values, "{}");
    EXPECT_NE(update().find("RemoteConfiguration.json"), std::string::npos);
    EXPECT_EQ(Engine::ReadFile(values), "{}");

    // The path is resolved because an update makes the same name lead to another file. The earlier
    // file must stay and still run, as the loop below checks.
    const auto before = canonical(program);
    EXPECT_EQ(update(), "");
    EXPECT_NE(canonical(program), before);
    // Each tells its use with a file of its own.
    for (const auto& whole : {before, program})
        EXPECT_TRUE(run(whole.string() + " --help").starts_with("qrux-server [--port N]")) << whole;
    // One that finds no room leaves nothing.
    const auto now = canonical(program);
    // Ignoring XFSZ makes a write beyond the size limit fail with an error instead of killing the
    // tool, which can then clean up.
    EXPECT_NE(std::system(("trap '' XFSZ; ulimit -f 1000; " + install + " 2>&1").c_str()), 0);
    EXPECT_EQ(canonical(program), now);
    EXPECT_FALSE(exists(folder.path / "qrux-server.half"));
}
