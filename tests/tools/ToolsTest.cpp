/*
 * Starts the developer programs through the shell, as somebody at a terminal would, and judges
 * them by exit code, by what they print and by what they leave on disk. The checks of help and of
 * paths take their list from the tools folder, so a new source there is covered without being
 * named here. The last check reads the sources as text and starts nothing.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "tests/Programs.h"
#include "tests/TemporaryFolder.h"

#include <cstdlib>
#include <string>
#include <vector>

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

const fs::path root = Engine::Application::Options().assetsFolder.parent_path();

}  // namespace

TEST(Tools, TellTheirUseAndDoNothingElse) {
    // The programs run in the first folder, which has to stay empty. Their output goes to the
    // second, or it would itself count as something left behind.
    const TemporaryFolder folder, elsewhere;
    const fs::path output = elsewhere.path / "output";
    for (const auto& source : fs::directory_iterator(root / "tools")) {
        if (source.path().extension() != ".cpp") continue;
        const std::string name = source.path().stem();
        // Most of them are not built here. With this they tell it, also when they are started directly.
        EXPECT_NE(Engine::ReadFile(source.path()).find("#include \"tools/Tool.h\""), std::string::npos)
            << name;
        std::vector<std::string> starts{(root / "tool").string() + " " + name};
        if (const fs::path program = ProgramPath("tool-" + name); exists(program)) starts.push_back(program);
        for (const std::string& start : starts) {
            const std::string command =
                "cd " + folder.path.string() + " && " + start + " --help > " + output.string() + " 2>&1";
            EXPECT_EQ(std::system(command.c_str()), 0) << start;
            const std::string help = Engine::ReadFile(output);
            // Help() cuts "// " off the top of the source, so drivers.cpp has to begin with "//
            // ./tool drivers". The file holds stderr too, so a message ahead of the help also
            // fails here.
            EXPECT_TRUE(help.starts_with("./tool " + name)) << start << ": " << help;
        }
        EXPECT_TRUE(fs::is_empty(folder.path)) << name;
    }
}

TEST(Tools, RefuseWhatMeansNothing) {
    const TemporaryFolder folder;
    const fs::path output = folder.path / "output";
    const std::pair<std::string, std::string> calls[]{{"ghosts", "usage: ./tool ghosts"},
                                                      {"saves", "usage: ./tool saves"},
                                                      {"track generate many", "\"many\" is no number"},
                                                      {"server --prot 80", "usage: ./tool server"},
                                                      {"server --port 99999", "\"99999\" is too large"}};
    for (const auto& [call, answer] : calls) {
        const std::string command = ProgramPath("tool-") + call + " 2> " + output.string();
        // std::system() gives a wait status, from which the exit code has to be taken. The main()
        // in Tool.h returns 2 for a Misuse alone, and 1 for other exceptions.
        EXPECT_EQ(WEXITSTATUS(std::system(command.c_str())), 2) << call;
        EXPECT_TRUE(Engine::ReadFile(output).starts_with(answer)) << Engine::ReadFile(output);
    }
}

// Somebody who calls them in another folder would else change the wrong files, or none.
TEST(Tools, FindTheFilesOfTheGameFromAnywhere) {
    for (const auto& source : fs::recursive_directory_iterator(root / "tools")) {
        if (source.is_directory()) continue;
        const std::string text = Engine::ReadFile(source.path());
        // The opening quote belongs to the search, so only literals that begin with such a folder
        // count: InProject("art/tracks.json") passes, a bare "art/tracks.json" fails.
        for (const std::string part : {"\"art/", "\"assets/", "\"build/"})
            for (size_t at = 0; (at = text.find(part, at)) != text.npos; ++at)
                EXPECT_TRUE(text.substr(0, at).ends_with("InProject(")) << source.path() << ": " << part;
    }
}
