/*
 * Checks that files saved, moved and deleted through FileUtil and Path read back as asked at once,
 * although the disk follows later. Each test has its own temporary folder with an application
 * running on it; requests wait until application->RunFrame or RunFor lets a frame pass, or until
 * StartAnew ends the application. The tests then compare two views: Path::ReadData, which also
 * answers for what still waits, and Engine::ReadFile or std::filesystem, which show the disk.
 * Cached values, limits on cache folders and session logs are tested on the same fixture.
 * Engine::beforeFileChange is shared by the whole process, so a test that sets it clears it again.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/BinaryWriter.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataUtil.h"
#include "game/foundation/Cached.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/services/ZarvoLogger.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <fstream>
#include <map>
#include <thread>

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <zlib.h>

using namespace Utils;
using Engine::Promise;

namespace {

class FilesTest : public testing::Test {
protected:
    Engine::Component& helper() { return application->helper(); }
    // Ends the running application and starts another on the same folder, like a player who closes
    // the game and opens it again. The old one is gone, with its last saves, before the new one is
    // built. The test of saving on another thread passes false for isFast.
    void StartAnew(bool isFast = true) {
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = folder.path, .isFast = isFast});
    }
    // Gives files and folders directly in the folder, without descending. They are sorted because
    // directory_iterator promises no order. A folder that does not exist gives an empty list
    // instead of an exception, so a check for emptiness holds there too.
    static std::vector<std::string> NamesIn(const Path& path) {
        std::vector<std::string> names;
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(path.dir, error))
            names.push_back(entry.path().filename());
        std::sort(names.begin(), names.end());
        return names;
    }

    // Stands before the application so that it is destroyed after it: what is saved while the
    // application ends still finds its folder.
    TemporaryFolder folder;
    std::optional<Engine::Application> application{Engine::Application::Options{.dataFolder = folder.path}};
};

// No file can be larger.
class SmallDisk {
public:
    explicit SmallDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit falls. Without privileges a process may raise that one again up to
        // the hard limit, but could not raise a lowered hard limit.
        const rlimit now{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &now);
    }
    // The limit is lifted before the signal gets its old handler back, so there is no moment at
    // which a long write could end the process.
    ~SmallDisk() {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, signalBefore);
    }

private:
    rlimit before{};
    // A write beyond the limit raises SIGXFSZ, which ends the process by default; when it is
    // ignored, the write fails with an error instead. As a member initializer this runs before the
    // constructor's body lowers the limit.
    void (*signalBefore)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

struct Record {
    std::string name;
    // Not zero, so that a test can tell a member missing from the JSON, which leaves 7, from one
    // that was read.
    int score = 7;
    ENGINE_DESCRIBE(Record, (), name, score)
};

}  // namespace

TEST_F(FilesTest, SavesReachTheFileWithTheNextFrameOrWhenTheProgramEnds) {
    const Path file = GamePaths::userData().WithFileName("record.qrux");
    // Two saves of one file within a frame: both promises resolve with that frame, and the file
    // holds the later score, 2.
    const Promise<> first = FileUtil::SaveJsonFile(file, Record{"old", 1});
    const Promise<> second = FileUtil::SaveJsonFile(file, Record{"old", 2});
    EXPECT_FALSE(std::filesystem::exists(file.unsafePath()));
    application->RunFrame();
    EXPECT_TRUE(first.isResolved() && second.isResolved());
    EXPECT_EQ(Engine::Json::Read<Record>(Engine::ReadFile(file.unsafePath())).score, 2);
    FileUtil::SaveJsonFile(file, Record{"new", 3});
    StartAnew();  // without another frame

    // The new application knows nothing of the old one's memory, so "new" can only come from the
    // disk. Loading JSON gets two frames before its result is asked for.
    const Promise<Record> loaded = FileUtil::LoadJsonFile<Record>(helper(), file);
    application->RunFrame();
    application->RunFrame();
    EXPECT_EQ(loaded.value().name, "new");
    // Readable and writable for the owner alone.
    EXPECT_EQ(std::filesystem::status(file.unsafePath()).permissions(), std::filesystem::perms(0600));
    EXPECT_TRUE(NamesIn(GamePaths::tempPath()).empty());
}

TEST_F(FilesTest, WhatCannotBeSavedStaysInMemoryUntilThereIsRoom) {
    const Path file = GamePaths::savePath().WithFileName("blocked");
    // A folder that is not empty stands where the file should go, and no file can replace it by
    // being renamed or written there.
    std::filesystem::create_directories(file.unsafePath() / "in the way");
    const Promise<> save = FileUtil::SaveFile(file, "data");
    // After 1.5 seconds there are attempts left, so the promise still waits; after 2.5 seconds the
    // third has failed and it is rejected.
    application->RunFor(1.5);
    EXPECT_TRUE(save.isPending());
    application->RunFor(1);
    EXPECT_EQ(save.failure().message,
              "File save failed after 3 attempts. Path: " + file.unsafePath().string());
    EXPECT_TRUE(NamesIn(GamePaths::tempPath()).empty());
    EXPECT_TRUE(FileUtil::hasFailedSaves());
    // The promise has failed, but the content is kept in memory and is still what a reader gets.
    EXPECT_EQ(file.ReadData(), "data");

    const Path moved = file.WithFileName("moved");
    // The move takes the unsaved content along to a name where nothing is in the way, and a later
    // attempt, within the 6 seconds, writes it there.
    file.Move(moved);
    application->RunFor(6);
    EXPECT_FALSE(FileUtil::hasFailedSaves());
    EXPECT_EQ(Engine::ReadFile(moved.unsafePath()), "data");

    FileUtil::SaveFile(file, "given up");
    FileUtil::SaveFile(moved, "kept");
    // Longer than the 2.5 seconds in which the three attempts failed above, so the save of the
    // blocked file counts as failed by now.
    application->RunFor(3);
    // Drops the content for this path alone: after the restart it is gone, while the other file
    // still reads "kept".
    FileUtil::ForgetFailedSaves(file.unsafePath());
    StartAnew();
    EXPECT_FALSE(file.Exists());
    EXPECT_EQ(moved.ReadData(), "kept");
}

// The power may fail before each change of a file, and the journal may be cut off at any byte.
TEST_F(FilesTest, WhatIsAskedForInOneFrameIsSavedAsAWholeOrNotAtAll) {
    using Files = std::map<std::string, std::string>;
    // Keys are relative to the given folder, so that the contents of copies in different places
    // can be compared.
    const auto read = [](const std::filesystem::path& place) {
        Files files;
        for (const Path& file : FileUtil::FilesIn(place))
            files[file.unsafePath().lexically_relative(place)] = Engine::ReadFile(file.unsafePath());
        return files;
    };
    // Starts the application on a copy of the folder, as after a power failure. The answer of
    // hasFailedSaves is not needed; the call makes the new application deal with a journal it
    // finds before the files are read.
    const auto readAnew = [&](const std::filesystem::path& place) {
        application.reset();
        application.emplace(Engine::Application::Options{.dataFolder = place});
        FileUtil::hasFailedSaves();  // whoever asks for anything first
        return read(place);
    };
    const Path place = GamePaths::savePath(), sub = place.AppendDir("sub");
    FileUtil::SaveRecord(place.WithFileName("record"), std::string("old"));
    for (const char* name : {"moved", "deleted"}) FileUtil::SaveFile(sub.WithFileName(name), name);
    application->RunFrame();
    const Files before = read(place.dir);

    const TemporaryFolder moments;
    int count = 0;
    // Copy number n shows the folder just before change n, which is what a power failure at that
    // moment would leave. Copy 0 is the folder before any change; copy 1 already has the complete
    // journal, as that is written first.
    Engine::beforeFileChange() = [&] {
        copy(place.dir, moments.path / std::to_string(count++), std::filesystem::copy_options::recursive);
    };
    // One frame gets a move, a deletion, a record and the preferences, so that the journal has to
    // cover each of these kinds.
    sub.WithFileName("moved").Move(place.AppendDir("new"));
    FileUtil::SafeDeleteFile(sub.WithFileName("deleted"));
    FileUtil::SaveRecord(place.WithFileName("record"), std::string("new"));
    application->preferences.SetInt("records", 1);
    application->preferences.Save();
    application->RunFrame();
    Engine::beforeFileChange() = {};
    const Files after = read(place.dir);
    EXPECT_EQ(after, (Files{{"new/moved", "moved"},
                            {"preferences", "records\ti1\n"},
                            {"record", "new"},
                            {"record.last", "new"}}));

    // Each shorter piece of the journal is put beside the untouched files of copy 0. It must be
    // ignored, from the empty file up to the one that lacks only its last byte.
    const auto journal = moments.path / "1" / "changes";
    const std::string whole = Engine::ReadFile(journal);
    for (size_t size = 0; size < whole.size(); ++size) {
        // Made afresh for each size, because the application started on it may change the folder.
        remove_all(moments.path / "cut");
        copy(moments.path / "0", moments.path / "cut", std::filesystem::copy_options::recursive);
        std::ofstream(moments.path / "cut" / "changes") << whole.substr(0, size);
        EXPECT_EQ(readAnew(moments.path / "cut"), before) << size;
    }
    // From copy 1 on the journal is whole, so the next start finishes whatever was left undone and
    // arrives at the same files. Only copy 0 gives the state from before. The preferences follow
    // the same rule.
    for (int moment = 0; moment < count; ++moment) {
        EXPECT_EQ(readAnew(moments.path / std::to_string(moment)), moment == 0 ? before : after) << moment;
        EXPECT_EQ(application->preferences.GetInt("records"), moment == 0 ? 0 : 1) << moment;
    }
}

// After the power failure an older game may have run, which knows no such journal, or one of its own.
TEST_F(FilesTest, AJournalCountsOnlyForTheFilesThatItWasWrittenFor) {
    const auto write = [](const std::filesystem::path& file, std::string_view text) {
        std::ofstream(file) << text;
    };
    const Path a = GamePaths::savePath().WithFileName("a"), b = a.WithFileName("b");
    for (const Path& file : {a, b}) FileUtil::SaveFile(file, "old");
    application->RunFrame();
    const TemporaryFolder moments;
    // At the second change the journal is written but a and b still hold "old". The copy is named
    // after the journal inside it, so that kind below serves as the name of both.
    Engine::beforeFileChange() = [&, count = 0]() mutable {
        if (count++ == 1)
            copy(folder.path, moments.path / "changes", std::filesystem::copy_options::recursive);
    };
    for (const Path& file : {a, b}) FileUtil::SaveFile(file, "new");
    application->RunFrame();
    Engine::beforeFileChange() = {};

    // As games wrote it until December 2026: with the files in it.
    Engine::MemoryStream list, journal;
    // The list is built in a stream of its own, because its CRC-32 has to be written in front of
    // it.
    Engine::BinaryWriter writer(list);
    for (const char* name : {"a", "b"}) {
        writer.Write(std::string_view(name));
        writer.Write(false);
        writer.Write(true);
        writer.Write(std::string_view("new"));
    }
    Engine::BinaryWriter(journal).Write(static_cast<uint32_t>(
        crc32_z(0, reinterpret_cast<const Bytef*>(list.content.data()), list.content.size())));
    journal.Write(list.content);
    create_directory(moments.path / "journal");
    for (const char* name : {"a", "b"}) write(moments.path / "journal" / name, "old");
    write(moments.path / "journal" / "journal", journal.content);

    // Four cases: either journal, with b as the journal knew it or written later. In the latter
    // case a stays "old" too, although a itself did not change, since the journal counts for all
    // of its files or for none.
    for (const char* kind : {"changes", "journal"})
        for (const bool isNewer : {false, true}) {
            const TemporaryFolder place;
            copy(moments.path / kind, place.path, std::filesystem::copy_options::recursive);
            if (isNewer) write(place.path / "b", "newer");
            // The journal gets its time last and so is no older than the files. Only with isNewer
            // is b put ahead, as the condition turns into 1 second, otherwise into 0.
            for (const char* name : {"a", "b", kind})
                last_write_time(place.path / name, std::filesystem::file_time_type::clock::now() +
                                                       std::chrono::seconds(name[0] == 'b' && isNewer));
            application.reset();
            application.emplace(Engine::Application::Options{.dataFolder = place.path});
            FileUtil::hasFailedSaves();  // whoever asks for anything first
            EXPECT_EQ(Engine::ReadFile(place.path / "a"), isNewer ? "old" : "new") << kind;
            EXPECT_EQ(Engine::ReadFile(place.path / "b"), isNewer ? "newer" : "new") << kind;
            // The journal goes whether it was used or not, so that it cannot be applied at some
            // later start.
            EXPECT_FALSE(exists(place.path / kind));
        }
}

// The disk has room for what a race brings, but not for the run. Nor can a file move there, which needs both
// places.
TEST_F(FilesTest, WhatFindsNoRoomHoldsUpNothingElse) {
    const std::string run(200'000, 'x');
    const Path records = GamePaths::userData(), runs = GamePaths::persistentReplays();
    const Path wallet = records.WithFileName("wallet"), career = records.WithFileName("career"),
               former = runs.WithFileName("former"),
               moved = GamePaths::cachedReplays().WithFileName("former"), time = runs.WithFileName("time"),
               draft = runs.WithFileName("draft");
    // Written while there is still room: the run of 200,000 bytes is twice what the small disk
    // allows for a file.
    FileUtil::SaveFile(former, run);
    FileUtil::SaveFile(draft, "");
    application->RunFrame();
    const auto isSaved = [](const Path& path) { return std::filesystem::exists(path.unsafePath()); };
    {
        const SmallDisk disk(100'000);
        FileUtil::SaveFile(runs.WithFileName("run"), run);
        // Small enough by itself, but asked for in the same frame as the run, so it has to wait
        // with it.
        FileUtil::SaveFile(time, "39");
        former.Move(moved);
        application->RunFrame();
        // These come a frame later and need little room. They must get through although the
        // earlier requests keep failing.
        FileUtil::SafeDeleteFile(draft);
        FileUtil::SaveRecord(wallet, std::string("prize"));
        FileUtil::SaveRecord(career, std::string("win"));
        // Before each change the wallet and the career are either both there or both missing,
        // unless the journal exists, from which the missing one could be completed. The path
        // climbs from the player's Data folder to the data folder, where the journal lies.
        Engine::beforeFileChange() = [&] {
            EXPECT_TRUE(isSaved(wallet) == isSaved(career) || isSaved(records.WithFileName("../../changes")));
        };
        application->RunFor(4);
        Engine::beforeFileChange() = {};
        // The move has failed, so the file is still at its former place and not at the new one;
        // nothing is lost in between.
        EXPECT_TRUE(isSaved(wallet) && isSaved(career) && isSaved(former));
        EXPECT_FALSE(isSaved(draft) || isSaved(time) || isSaved(moved));
        EXPECT_TRUE(FileUtil::hasFailedSaves());
    }
    // The limit is gone, and what failed is tried again without a new request.
    application->RunFor(6);
    EXPECT_FALSE(FileUtil::hasFailedSaves());
    EXPECT_TRUE(isSaved(time) && isSaved(moved));
    EXPECT_FALSE(isSaved(former));
}

TEST_F(FilesTest, ADamagedRecordCostsNothing) {
    const Path file = GamePaths::userData().WithFileName("record.qrux");
    const auto load = [&] {
        const Promise<Record> loaded = FileUtil::LoadRecord<Record>(helper(), file);
        application->RunFor(0.1);
        return loaded;
    };
    for (const int score : {1, 2, 3}) FileUtil::SaveRecord(file, Record{"name", score});
    EXPECT_EQ(load().value().score, 3);
    std::ofstream(file.unsafePath()) << "{\"name\": ";  // in its place, as by a fault of the disk
    // The damaged file is passed over for its copy, which holds the latest score, 3, and not the
    // one before it.
    EXPECT_EQ(load().value().score, 3);
    EXPECT_EQ(FileUtil::damagedRecordCount(), 1);
    // Saving goes on as usual after the damage, while the damaged file stays beside the new one
    // under another name.
    FileUtil::SaveRecord(file, Record{"name", 4});
    EXPECT_EQ(load().value().score, 4);
    EXPECT_EQ(NamesIn(file.AsDir()).size(), 3u);  // the file, its copy, and the damaged one
}

TEST_F(FilesTest, LoadingRejectsWithATextWhatIsMissingOrOfAnotherShape) {
    const Path file = GamePaths::savePath().WithFileName("x");
    const auto load = [&] {
        const Promise<Record> loaded = FileUtil::LoadJsonFile<Record>(helper(), file);
        application->RunFrame();
        application->RunFrame();
        return loaded;
    };
    EXPECT_TRUE(load().isRejected());
    // JSON that breaks off is rejected by the promise and not thrown at the caller.
    file.WriteData("{\"name\": ");
    EXPECT_TRUE(load().isRejected());
    // Valid JSON, but no object, so it is the conversion that fails and not the parsing.
    file.WriteData("null");
    EXPECT_TRUE(load().failure().message.starts_with("Failed to convert json to object"));
    // Begins with the byte order mark of UTF-8, which must not hinder the parser.
    file.WriteData("\xEF\xBB\xBF{\"name\": \"n\"}");
    EXPECT_EQ(load().value().score, 7);  // a missing member keeps its default
}

TEST_F(FilesTest, WhatIsAskedForLastWinsOverWhatStillWaits) {
    const Path guest = GamePaths::notLoggedInSavePath(), account = GamePaths::GetUserSavePath("42");
    const auto save = [&](const Path& dir, const char* name) {
        FileUtil::SaveFile(dir.WithFileName(name), name);
    };
    save(guest, "moved");
    // The deletion comes while the save still waits and cancels it, so the name does not turn up
    // in the new folder.
    save(guest, "deleted");
    FileUtil::SafeDeleteFile(guest.WithFileName("deleted"));
    save(guest, "late");
    // Moves a folder whose files are not on the disk yet: the waiting saves have to change their
    // paths along with it.
    guest.Move(account);  // as at the first login
    application->RunFor(0.1);
    EXPECT_EQ(NamesIn(account), (std::vector<std::string>{"late", "moved"}));
    EXPECT_FALSE(guest.Exists());

    save(account, "loaded");
    // No frame passes between save and load, so the load must answer from what still waits.
    const Promise<std::string> loaded = FileUtil::LoadFile(helper(), account.WithFileName("loaded"));
    application->RunFrame();
    EXPECT_EQ(loaded.value(), "loaded");
}

TEST_F(FilesTest, AnotherThreadSavesWhatEverybodySeesAtOnce) {
    StartAnew(false);
    const Path file = GamePaths::savePath().WithFileName("x"), blocked = file.WithFileName("blocked");
    std::filesystem::create_directories(blocked.unsafePath() / "in the way");
    // Atomic because the callback may run on the thread that saves, while the test reads the flag
    // on its own.
    std::atomic<bool> hasFailedElsewhere = false;
    Engine::Log::SetThreadCallback([&](const Engine::Log::Entry&) { hasFailedElsewhere = true; });
    FileUtil::SaveFile(blocked, "");
    Promise<> last = FileUtil::SaveFile(file, "old");
    // Six saves of one file follow each other without a frame. Whichever of them the other thread
    // is busy with, a reader gets "4".
    for (int i = 0; i < 5; ++i) last = FileUtil::SaveFile(file, std::to_string(i));
    EXPECT_EQ(file.ReadData(), "4");
    const Promise<std::string> loaded = FileUtil::LoadFile(helper(), file);
    while (loaded.isPending()) application->RunFrame();
    EXPECT_EQ(loaded.value(), "4");
    while (last.isPending()) application->RunFrame();
    EXPECT_EQ(Engine::ReadFile(file.unsafePath()), "4");
    // Asked for once the last save is done, whereas the first load was started while it could
    // still be under way.
    const Promise<std::string> loadedAgain = FileUtil::LoadFile(helper(), file);
    while (loadedAgain.isPending()) application->RunFrame();
    EXPECT_EQ(loadedAgain.value(), "4");
    // The callback refers to a local variable, so it has to go before the test returns.
    Engine::Log::SetThreadCallback({});
    EXPECT_TRUE(hasFailedElsewhere);
}

TEST_F(FilesTest, WhatIsSavedWhileTheProgramIsPausedOrEndsReachesTheFileAtOnce) {
    struct LastMinute : Engine::Component {
        void OnPause(bool) override { FileUtil::SaveFile(GamePaths::savePath().WithFileName("pause"), ""); }
        void OnRemove() override { FileUtil::SaveFile(GamePaths::savePath().WithFileName("remove"), ""); }
    };
    // This save and its frame bring up whatever does the saving, so that the component below is
    // added after it and makes its requests last.
    FileUtil::SaveFile(GamePaths::savePath().WithFileName("first"), "");
    application->RunFrame();
    Engine::SceneObject::Create("").Add<LastMinute>();  // behind whatever saves
    application->SetPaused(true);
    // No frame has run since the pause began, so the save was written without waiting for one.
    EXPECT_TRUE(std::filesystem::exists(folder.path / "pause"));
    application->SetPaused(false);
    StartAnew();
    EXPECT_TRUE(std::filesystem::exists(folder.path / "remove"));
}

TEST_F(FilesTest, FilesMoveAndGoWithTheirFolders) {
    const Path file = GamePaths::savePath().AppendDir("a", "b").WithFileName("x");
    // A path without a file name stands for a folder and cannot be written to.
    EXPECT_THROW(file.AsDir().WriteData("no file"), std::logic_error);
    file.WriteData("new");
    const Path target = GamePaths::savePath().AppendDir("c");
    target.WithFileName("x").WriteData("old");
    target.WithFileName("y").WriteData("");
    file.Move(target);  // keeps its name
    file.Move(target);  // is not there any more
    // The move replaced the "old" file in the target, and the second move, with nothing left to
    // move, did not harm it.
    EXPECT_EQ(target.WithFileName("x").ReadData(), "new");
    target.WithFileName("x").Delete();
    EXPECT_TRUE(target.Exists());
    // A folder goes with its last file: y kept it alive when x was deleted.
    target.WithFileName("y").Delete();
    EXPECT_FALSE(target.Exists());
}

TEST_F(FilesTest, IdsFromOutsideNeverLeaveTheirFolder) {
    EXPECT_EQ(PathUtil::FileNameOf("level|se|eu"), "level_se_eu");
    // With its slashes replaced the text is a single name, and the dots in it no longer lead
    // upwards.
    EXPECT_EQ(PathUtil::FileNameOf("../../etc/passwd"), ".._.._etc_passwd");
    // Replacing characters cannot help here: these name no file but the folder itself or the one
    // above it, so they are refused.
    for (const char* id : {"", ".", ".."})
        EXPECT_THROW(PathUtil::FileNameOf(id), std::invalid_argument) << id;
}

TEST_F(FilesTest, PathsOfWindowsLeadToTheirFiles) {
    // The drive becomes a folder with a small letter under /mnt, as the Windows Subsystem for
    // Linux has it. A path that is already in Linux form stays as it is.
    EXPECT_EQ(PathUtil::ToLinuxFriendlyPath("C:\\Data\\x"), "/mnt/c/Data/x");
    EXPECT_EQ(PathUtil::ToLinuxFriendlyPath("/data/x"), "/data/x");
}

TEST_F(FilesTest, OnlyOldTemporaryFilesGo) {
    const Path temporary = GamePaths::tempPath();
    temporary.AppendDir("Flags").WithFileName("old").WriteData("");
    for (const char* name : {"new.trk", "old.trk"}) temporary.WithFileName(name).WriteData("");
    // Ages are counted back from the application's clock.
    const Engine::TimeSpan now = application->clock.utcNow() - Engine::DateTime::unixEpoch;
    // 6 and 8 days lie on either side of the limit. The file in Flags is as old as the one that
    // goes, but stays because it is in a folder. Only the first element names std::pair; the
    // others take their type from it.
    for (const auto& [name, days] : {std::pair("new.trk", 6), {"old.trk", 8}, {"Flags/old", 8}}) {
        const std::chrono::seconds time(static_cast<int64_t>(now.totalSeconds()) - days * 24 * 60 * 60);
        std::filesystem::last_write_time(temporary.dir / name,
                                         std::chrono::file_clock::from_sys(std::chrono::sys_seconds(time)));
    }
    UserDataUtil::ClearOldTempFiles(helper());
    application->RunFor(0.2);
    EXPECT_EQ(NamesIn(temporary), (std::vector<std::string>{"Flags", "new.trk"}));
    EXPECT_TRUE(temporary.AppendDir("Flags").WithFileName("old").Exists());
}

TEST_F(FilesTest, ThePlayersFolderFollowsTheAccount) {
    EXPECT_EQ(GamePaths::userData().dir, folder.path / "not-logged-in" / "Data");
    // Takes effect without a restart: paths asked for from now on lie in the folder named after
    // the account.
    Engine::Service<ZarvoNet::GlobalSettings>().credential = {"42"};
    EXPECT_EQ(GamePaths::levelDraftManifest().unsafePath(), folder.path / "42" / "Drafts" / "manifest");
}

// --- Cached values

namespace {

// Supplies what Cached asks of its type: where the file lies, how long it stays fresh, whether a
// loaded one fits, and how to get a new one.
struct Level {
    std::string id;
    std::string name;
    ENGINE_DESCRIBE(Level, (), id, name)

    static inline int refreshes;
    static inline bool serverAnswers;

    static constexpr float cachedDefaultDuration = 600;
    Path cachedPath() const { return GamePaths::cachedLevels().WithFileName(id + ".meta"); }
    // A file counts only if it holds the level that was asked for.
    bool IsCacheValid(const Level& loaded) const { return loaded.id == id; }
    Promise<> OnCacheRefresh(Engine::Component&) {
        // Counted before the server is asked, so failures count too. That is why the first success
        // is "version 2".
        ++refreshes;
        if (!serverAnswers) return Promise<>::Rejected("No connection");
        name = "version " + std::to_string(refreshes);
        return Promise<>::Resolved();
    }
};

}  // namespace

TEST_F(FilesTest, ACachedValueIsAskedForAgainOnlyWhenItIsOld) {
    // Static members outlive a test, so the count starts from zero here when the test is repeated.
    Level::refreshes = 0;
    const auto get = [&] {
        // A new Cached each time, so that nothing can be remembered in the object itself.
        const Promise<Level> level = Cached<Level>{{"a", ""}}.Get(helper());
        application->RunFor(0.1);
        return level.isResolved() ? level.value().name : level.failure().message;
    };
    Level::serverAnswers = false;
    EXPECT_EQ(get(), "No connection");
    Level::serverAnswers = true;
    EXPECT_EQ(get(), "version 2");
    // 590 seconds are within the duration of 600, so the server is not asked. With the 20 below
    // the value is over 610 seconds old, and the third refresh is tried but fails.
    application->clock.Advance(590);
    EXPECT_EQ(get(), "version 2");
    application->clock.Advance(20);
    Level::serverAnswers = false;
    EXPECT_EQ(get(), "version 2");  // old, but better than nothing
    EXPECT_EQ(Level::refreshes, 3);
    Level::serverAnswers = true;
    EXPECT_EQ(get(), "version 4");
}

TEST_F(FilesTest, TheOldestFilesOfACacheGo) {
    for (const char* name : {"a.meta", "b.meta", "c.meta", "d.data"}) {
        const Path file = GamePaths::cachedLevels().WithFileName(name);
        file.WriteData("x");
        // The later the letter, the younger the file: a is 25 hours old, b 24, c 23 and d 22. With
        // one ".meta" allowed, a and b go; d.data has another ending and is not counted.
        std::filesystem::last_write_time(file.unsafePath(), std::filesystem::file_time_type::clock::now() -
                                                                std::chrono::hours('z' - name[0]));
    }
    LimitFiles(GamePaths::cachedLevels(), ".meta", 1,
               [](const Path& file) { FileUtil::SafeDeleteFile(file); });
    application->RunFrame();
    EXPECT_EQ(NamesIn(GamePaths::cachedLevels()), (std::vector<std::string>{"c.meta", "d.data"}));
}

TEST_F(FilesTest, TheLastWriteWinsWhoeverMadeIt) {
    const Path file = GamePaths::savePath().WithFileName("x");
    FileUtil::SaveFile(file, "old");
    EXPECT_EQ(file.ReadData(), "old");
    FileUtil::SaveFile(file, "older");
    // The save of "older" still waits at this point, and the next frame must not let it overwrite
    // what was written after it.
    file.WriteData("new");
    application->RunFrame();
    EXPECT_EQ(file.ReadData(), "new");
}

TEST_F(FilesTest, AnAddressThatAnswersWithAFailureIsNoFile) {
    const WebServer server([](const WebServer::Request& request) {
        return request.path == "/there" ? WebServer::Answer{"content"} : WebServer::Answer{"<html>", 404};
    });
    const auto load = [&](const std::string& name) {
        const Promise<std::string> loaded = FileUtil::LoadURL(helper(), server.address() + name);
        // At most 500 frames, so that a request without an answer fails the test instead of
        // hanging it.
        for (int i = 0; i < 500 && loaded.isPending(); ++i) application->RunFrame();
        return loaded;
    };
    EXPECT_EQ(load("there").value(), "content");
    // The page that came with the status is not taken for content; the message begins with the
    // status.
    EXPECT_TRUE(load("missing").failure().message.starts_with("404 "));
}

// --- Session logs

TEST_F(FilesTest, TheLogOfTheLastSessionsIsKeptWhenSwitchedOn) {
    ZarvoLogger::OnLoad();
    Engine::Log::Info("unrecorded");
    // Called once only: the switch outlasts the restarts below, after each of which OnLoad is
    // called again.
    ZarvoLogger::Enable();
    for (int session = 0; session < 12; ++session) {
        StartAnew();
        ZarvoLogger::OnLoad();
        Engine::Log::Info("session " + std::to_string(session));
    }
    // Ends the last session so that its log is complete on the disk. Of 12 sessions 10 logs
    // remain, and session0.log is the latest, number 11.
    StartAnew();
    const std::vector<std::string> names = NamesIn(GamePaths::logs());
    EXPECT_EQ(names.size(), 10u);
    const std::string latest = GamePaths::logs().WithFileName("session0.log").ReadData();
    EXPECT_TRUE(latest.ends_with("<Log> session 11\n\t\t\n")) << latest;
}

TEST_F(FilesTest, EntriesOfOtherThreadsAreRecordedOneAFrame) {
    ZarvoLogger::Enable();
    ZarvoLogger::OnLoad();
    // Joined before the first frame, so all three entries are waiting by then. Two frames record
    // two of them, and the third is still waiting when the application ends.
    std::thread([] {
        Engine::Log::Info("first");
        Engine::Log::Info("second");
        Engine::Log::Info("too late");
    }).join();
    application->RunFrame();
    application->RunFrame();
    StartAnew();
    const std::string log = GamePaths::logs().WithFileName("session0.log").ReadData();
    EXPECT_LT(log.find("first"), log.find("second"));
    EXPECT_EQ(log.find("too late"), log.npos);
}
