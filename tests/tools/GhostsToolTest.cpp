/*
 * Runs the ghosts tool as a separate program on level files in the test's folder and compares the
 * files before and after. WriteLevel makes a level from a generated track, Run starts the tool
 * there, and its messages land in the file "output", which the next run overwrites.
 */
#include "engine/data/Stream.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/TrackGenerator.h"
#include "game/simulation/Replay.h"
#include "tests/Programs.h"
#include "tests/engine/data/AssetsTest.h"

#include <algorithm>

namespace {

class GhostsToolTest : public AssetsTest {
protected:
    // The name is relative to the test's folder, which is also where Run starts the tool.
    void WriteLevel(const char* name, TrackData track) {
        LevelData level;
        level.trackData = std::move(track);
        Engine::MemoryStream stream;
        LevelDataFormat::Write(level, stream);
        Write(name, stream.content);
    }
    // Returns what std::system gives, which is not the plain exit code, so the tests compare it
    // with 0 alone. Errors go into "output" as well, for failure messages to show.
    int Run(const std::string& arguments) {
        return std::system(("cd " + folder.string() + " && " + ProgramPath("tool-ghosts") + " " + arguments +
                            " > output 2>&1")
                               .c_str());
    }
};

}  // namespace

TEST_F(GhostsToolTest, StoresFinishedRunsTheFastestFirst) {
    WriteLevel("level", TrackGenerator(1).Generate({.length = 150, .laps = 1}));
    ASSERT_EQ(Run("level"), 0) << Engine::ReadFile(folder / "output");
    const std::string content = Engine::ReadFile(folder / "level");
    const LevelData level = LevelDataFormat::ReadShipped(nullptr, content);
    // Stops here on a wrong count, as the checks below would pass on an empty list.
    ASSERT_EQ(level.replays.size(), 3u);
    for (const auto& replay : level.replays) EXPECT_TRUE(replay->header.didFinish);
    EXPECT_TRUE(std::ranges::is_sorted(level.replays, {},
                                       [](const auto& replay) { return replay->header.finishTime; }));

    // The old ones go when they are recorded anew, and nothing else has changed.
    ASSERT_EQ(Run("level"), 0);
    EXPECT_EQ(Engine::ReadFile(folder / "level"), content);
}

// A refused file must keep its content, and the message must name it.
TEST_F(GhostsToolTest, SaysWhichFileIsNoLevel) {
    Write("text", "no level");
    EXPECT_NE(Run("text"), 0);
    EXPECT_EQ(Engine::ReadFile(folder / "text"), "no level");
    EXPECT_NE(Engine::ReadFile(folder / "output").find("text: "), std::string::npos);
}

// The game's own level and its rivals would no longer fit each other.
TEST_F(GhostsToolTest, LeavesACopyOfTheGamesLevelAlone) {
    // The track is generated just as in the first test, where the tool accepts it, so the refusal
    // here must come from the file's name.
    WriteLevel("zone1-01.data.qrux", TrackGenerator(1).Generate({.length = 150, .laps = 1}));
    const std::string before = Engine::ReadFile(folder / "zone1-01.data.qrux");
    EXPECT_NE(Run("zone1-01.data.qrux"), 0);
    EXPECT_EQ(Engine::ReadFile(folder / "zone1-01.data.qrux"), before);
}
