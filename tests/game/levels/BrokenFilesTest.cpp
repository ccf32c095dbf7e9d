/*
 * Feeds the readers of levels, replays and exported tracks with files that are cut off or changed,
 * and checks that they give up with an error that says something. The track tool makes one whole
 * file of each kind for the suite. ReadAll derives the broken ones in memory, while the test of
 * the tool writes them to a folder beside the whole ones.
 */
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "game/levels/BrizlTrack.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/VeskTrack.h"
#include "game/simulation/Replay.h"
#include "tests/Programs.h"

#include <cstdlib>
#include <functional>

#include <gtest/gtest.h>

using namespace Engine;

// No file may make us ask for a lot of memory at once.
extern "C" const char* __asan_default_options() {
    // In a build with AddressSanitizer its runtime calls this at the start. A broken length that
    // leads to a request above 256 MB then ends the run instead of passing unseen.
    return "max_allocation_size_mb=256";
}

namespace {

class BrokenFilesTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        Log::SetSilent(true);
        // Made once for all tests, which must therefore leave the whole files as they are.
        const std::string tool = ProgramPath("tool-track") + " make ";
        ASSERT_EQ(std::system((tool + folder.string() + " > /dev/null").c_str()), 0);
    }
    static void TearDownTestSuite() {
        Log::SetSilent(false);
        std::filesystem::remove_all(folder);
    }

    // Reads a file whole, then cut off at every length and with every byte changed. All but the whole one may
    // end in an error, but in nothing worse.
    static void ReadAll(const char* name, const std::function<void(const std::string& bytes)>& read) {
        const std::string whole = ReadFile(folder / name);
        ASSERT_NO_THROW(read(whole));
        const auto readBroken = [&](const std::string& bytes) {
            try {
                read(bytes);
            } catch (const std::runtime_error& error) {
                // Other kinds of exceptions, such as std::bad_alloc or std::out_of_range, are not
                // caught here and fail the test.
                ASSERT_STRNE(error.what(), "");
            }
        };
        // A file of 100 bytes is read 300 more times: 100 times cut off, from nothing up to 99
        // bytes, and twice for each changed byte.
        for (size_t i = 0; i < whole.size(); ++i) {
            readBroken(whole.substr(0, i));
            // 0xFF turns all bits of the byte over, which makes small numbers large. 0x01 changes
            // it by one, which stays close to valid.
            for (const int change : {0xFF, 0x01}) {
                std::string broken = whole;
                broken[i] = static_cast<char>(broken[i] ^ change);
                readBroken(broken);
            }
        }
    }

    static const std::filesystem::path folder;
};

// The process number keeps test programs that run at the same time out of each other's folder.
const std::filesystem::path BrokenFilesTest::folder =
    std::filesystem::path(testing::TempDir()) / ("qrux-tracks-" + std::to_string(getpid()));

}  // namespace

TEST_F(BrokenFilesTest, WholeOnesReadBackEqual) {
    const std::string levelBytes = ReadFile(folder / "level.data.qrux"),
                      runBytes = ReadFile(folder / "run.replay");
    MemoryStream file(levelBytes), copy;
    LevelDataFormat::Write(LevelDataFormat::Read(nullptr, file), copy);
    EXPECT_TRUE(copy.content == levelBytes);
    // Compared byte by byte, and with EXPECT_TRUE so that a failure does not print the binary
    // content.
    EXPECT_TRUE(Replay(runBytes, 0).Serialize() == runBytes);
}

TEST_F(BrokenFilesTest, TheToolSaysInOneLineWhatIsWrong) {
    for (const char* name : {"level.data.qrux", "run.replay", "track.trk", "track.track"}) {
        const std::filesystem::path broken = folder / "broken" / name, errors = folder / "errors";
        const std::string whole = ReadFile(folder / name);
        // One file ends in the middle, the other has its full length but a wrong first byte.
        for (const std::string& bytes : {whole.substr(0, whole.size() / 2), "?" + whole.substr(1)}) {
            ReplaceFile(broken, bytes);
            const std::string show = ProgramPath("tool-track") + " show " + broken.string();
            EXPECT_NE(std::system((show + " > /dev/null 2> " + errors.string()).c_str()), 0) << name;
            const std::string message = ReadFile(errors);
            EXPECT_TRUE(message.starts_with(broken.string() + ": ")) << message;
            // The first line break must be the last character, so there is one line and it is
            // ended.
            EXPECT_EQ(message.find('\n'), message.size() - 1) << message;
        }
    }
}

TEST_F(BrokenFilesTest, Levels) {
    ReadAll("level.data.qrux", [](const std::string& bytes) {
        MemoryStream stream(bytes);
        LevelData level = LevelDataFormat::Read(nullptr, stream);
        // Numbers that passed the reader are used here to derive further data, which must cope
        // with them too.
        level.trackData.AddExtents();
        level.trackData.BuildCache(5);
        level.trackData.GenerateSlopeMap();
        level.trackData.GetMaterialProportions(120);
    });
}

TEST_F(BrokenFilesTest, Replays) {
    ReadAll("run.replay", [](const std::string& bytes) {
        Replay replay(bytes, 0);
        // The last time lies before the others, so playing has to go back as well as forward.
        for (const float time : {0.5f, 9.0f, 0.1f}) replay.Play(time);
    });
}

TEST_F(BrokenFilesTest, Exports) {
    ReadAll("track.trk", [](const std::string& bytes) {
        MemoryStream stream(bytes);
        VeskTrack::Import(stream);
    });
    ReadAll("track.track", [](const std::string& bytes) {
        MemoryStream stream(bytes);
        BrizlTrack::Import(stream);
    });
}
