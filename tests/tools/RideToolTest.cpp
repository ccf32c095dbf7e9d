/*
 * Runs the ride tool as a separate program on small text files of ground heights and key presses.
 * Run keeps the exit status, the table on standard output and the messages on standard error
 * apart, so that a test can demand that one of them is empty.
 */
#include "tests/Programs.h"
#include "tests/engine/data/AssetsTest.h"

#include <algorithm>

namespace {

class RideToolTest : public AssetsTest {
protected:
    struct Result {
        int status;
        std::string output, errors;
    };
    // Runs the tool in the test's folder.
    Result Run(const std::string& arguments) {
        const std::string command = "cd " + folder.string() + " && " + ProgramPath("tool-ride") + " " +
                                    arguments + " > output 2> errors";
        // The status from std::system is encoded, and WEXITSTATUS takes the exit code out of it,
        // so tests can ask for exactly 2.
        const int status = std::system(command.c_str());
        return {WEXITSTATUS(status), Engine::ReadFile(folder / "output"),
                Engine::ReadFile(folder / "errors")};
    }
};

}  // namespace

TEST_F(RideToolTest, PrintsALineForEachStep) {
    std::string heights;
    // The ground is flat for 100 values and then rises at once by 0.5.
    for (int i = 0; i < 500; ++i) heights += i < 100 ? "0\n" : "0.5\n";
    Write("ground", heights);
    Write("keys", "10 t\n60 tl\n90 -\n");
    const Result first = Run("ground keys 120");
    EXPECT_EQ(first.status, 0);
    EXPECT_EQ(first.errors, "");
    EXPECT_TRUE(
        first.output.starts_with("step,rearX,rearY,frontX,frontY,comX,comY,frameAngle,riderAngle,"
                                 "rearContact,frontContact,airborne,crashing\n0,"));
    // The header and one line for each of the 120 steps make 121.
    EXPECT_EQ(std::ranges::count(first.output, '\n'), 121);
    // The same input must give the same table to the last character.
    EXPECT_EQ(Run("ground keys 120").output, first.output);
    // The line break before the 0 ties the match to the beginning of a row, so it is rearX at step
    // 0 that begins with 69.
    EXPECT_NE(Run("ground keys 10 --start 30").output.find("\n0,69."), std::string::npos);
    EXPECT_NE(Run("ground keys 120 --gravity -5").output, first.output);
}

TEST_F(RideToolTest, SaysInOneLineWhatIsWrong) {
    Write("ground", "0\n0\n0\n");
    Write("keys", "0 t\n");
    Write("text", "0\nhigh\n0\n");
    Write("falling", "5 t\n3 b\n");
    Write("unknown", "0 t\n5 tx\n");
    const struct {
        const char* arguments;
        const char* error;
    } cases[]{
        {"ground keys", "usage"},
        {"ground keys 1 --speed 5", "usage"},
        {"ground keys 1 --gravity", "usage"},
        {"ground keys many", "STEPS"},
        {"ground keys -1", "STEPS"},
        {"ground keys 1 --gravity nan", "--gravity"},
        {"missing keys 1", "missing"},
        {". keys 1", "."},
        {"text keys 1", "text:2"},
        {"keys ground 1", "keys:1"},
        {"ground falling 1", "falling:2"},
        {"ground unknown 1", "unknown:2"},
        {"ground text 1", "text:1"},
    };
    for (const auto& each : cases) {
        const Result result = Run(each.arguments);
        EXPECT_EQ(result.status, 2) << each.arguments;
        // Nothing may reach standard output, not even the header, when the input is wrong.
        EXPECT_EQ(result.output, "") << each.arguments;
        EXPECT_TRUE(result.errors.starts_with(each.error)) << each.arguments << ": " << result.errors;
        EXPECT_EQ(std::ranges::count(result.errors, '\n'), 1) << result.errors;
    }
}
