/*
 * Starts the built program through the shell, as a player would, and judges it by its exit status,
 * its two output streams and the files it leaves. The fixture gives each test a new folder, so the
 * program finds no data of an earlier start, and removes it afterwards.
 */
#include "engine/core/Files.h"
#include "engine/draw/Image.h"
#include "game/simulation/InputScript.h"
#include "tests/Programs.h"

#include <cstdlib>
#include <set>

#include <gtest/gtest.h>
#include <unistd.h>

using namespace Engine;

namespace {

class CommandLineTest : public testing::Test {
protected:
    ~CommandLineTest() override { std::filesystem::remove_all(folder); }

    // The program's exit status; what it says goes to `output` and `errors`.
    int Run(const std::string& options, const std::string& variables = {}) const {
        // The variables stand before the program's name, so the shell sets them for this one
        // command. Both streams overwrite their files, which therefore tell of the last run only.
        const std::string command = variables + " " + ProgramPath("qrux") + " --data " +
                                    (folder / "data").string() + " " + options + " > " + output.string() +
                                    " 2> " + errors.string();
        return WEXITSTATUS(std::system(command.c_str()));
    }

    const std::filesystem::path folder = testing::TempDir() + "CommandLineTest" + std::to_string(getpid());
    // The comma creates the folder before the path is made. This relies on `folder` being declared
    // first, as members are initialised in that order.
    const std::filesystem::path errors = (std::filesystem::create_directory(folder), folder / "errors");
    const std::filesystem::path output = folder / "output";
};

}  // namespace

TEST_F(CommandLineTest, SavesAPictureOfTheFirstScene) {
    const std::filesystem::path file = folder / "first.png";
    ASSERT_EQ(Run("--headless --fast --picture " + file.string()), 0) << ReadFile(errors);
    const Image image = Image::Decode(ReadFile(file));
    EXPECT_EQ(image.width(), 1280);
    EXPECT_EQ(image.height(), 720);
    std::set<Image::Pixel> colours(image.data().begin(), image.data().end());
    // A blank or plainly filled picture has the right size too, but not this many colours.
    EXPECT_GT(colours.size(), 1000u);
}

TEST_F(CommandLineTest, SaysInOneLineWhatIsWrongWithAnOption) {
    for (const char* options :
         {"--colour", "--picture", "--headless --scene Nowhere", "--headless --scene Engine::Colour"}) {
        EXPECT_EQ(Run(options), 2) << options;
        const std::string message = ReadFile(errors);
        EXPECT_TRUE(message.starts_with("qrux: ")) << message;
        // The first line break must be the last character. An empty message would pass here, with
        // npos on both sides, but it fails the line above.
        EXPECT_EQ(message.find('\n'), message.size() - 1) << message;
    }
}

TEST_F(CommandLineTest, HelpTellsHowAnInputFileIsWritten) {
    EXPECT_EQ(Run("--help"), 0);
    const std::string help = ReadFile(output);
    EXPECT_NE(help.find(InputScript::format), help.npos) << help;
    EXPECT_NE(help.find(InputScript::keys()), help.npos) << help;
}

TEST_F(CommandLineTest, TheFirstStartFindsTheCountryAndItsFlag) {
    ASSERT_EQ(Run("--headless --fast --seconds 1 --scene Quarry", "LC_ALL=sv_SE.UTF-8"), 0);
    const std::string log = ReadFile(errors);
    EXPECT_NE(log.find("Detected country code SE"), log.npos) << log;
    EXPECT_TRUE(std::filesystem::exists(folder / "data" / "QuorvexTemp" / "Flags" / "se.png"));
}
