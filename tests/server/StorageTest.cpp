/*
 * Checks when changes to the SQLite database reach the disk, and how Storage gets on when files
 * can take no more. The program supplies its own fdatasync, so a test can watch, count or hold up
 * syncs through one global hook before the real call is made. Change makes a change visible to
 * other connections, and Sync waits until it would outlast a power failure.
 */
#include "engine/core/Files.h"
#include "game/backend/api/Accounts.h"
#include "server/Board.h"
#include "server/Operations.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <chrono>
#include <csignal>
#include <functional>
#include <future>
#include <latch>
#include <thread>

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

using namespace std::chrono_literals;
using BackEnd::Database;

namespace {

std::function<void(int file)> onSync;  // before the file is on the disk

}  // namespace

// Takes the place of the system's in this program.
extern "C" int fdatasync(int file) {
    if (onSync) onSync(file);
    // Goes to the kernel directly, because fdatasync called by name would be this function again,
    // without end.
    return static_cast<int>(syscall(SYS_fdatasync, file));
}

namespace {

class StorageTest : public testing::Test {
protected:
    // The hooks refer to local variables of a test, so none may stay behind for the next one.
    ~StorageTest() override { onSync = {}; }

    static void Add(Database& database) { database.Run("INSERT INTO riders (state) VALUES ('new')"); }
    static int Count(Database& database) { return *database.Find<int>("SELECT count(*) FROM riders"); }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path / "server.sqlite";
};

TEST_F(StorageTest, APowerFailureTakesNothingThatHasBeenAnswered) {
    const std::filesystem::path log = file.string() + "-wal";
    std::string logOnDisk;
    // Keeps the log as it stood at its latest sync. What is written to it later is missing here,
    // as it may be after a power failure.
    onSync = [&](int synced) {
        if (std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(synced)) == log)
            logOnDisk = Engine::ReadFile(log);
    };
    BackEnd::Storage storage(file);
    for (int changes = 1; changes <= 3; ++changes) {
        storage.Change(Add);
        storage.Sync();
        // The copy is opened while the first storage is still open, so closing that one cannot
        // have helped.
        const TemporaryFolder afterwards;
        copy_file(file, afterwards.path / "server.sqlite");
        Engine::ReplaceFile(afterwards.path / "server.sqlite-wal", logOnDisk);
        EXPECT_EQ(BackEnd::Storage(afterwards.path / "server.sqlite").Read(Count), changes);
    }
}

// The disk takes its time, so they share its work.
TEST_F(StorageTest, AllWhoWaitForTheDiskWaitForOneSync) {
    std::atomic<int> syncs = 0;
    std::latch disk(1);
    BackEnd::Storage storage(file);
    storage.Change(Add);  // begins the log, which SQLite syncs by itself
    onSync = [&](int) {
        if (++syncs == 1) disk.wait();
    };
    std::vector<std::future<void>> changes;
    for (int i = 0; i < 10; ++i)
        changes.push_back(std::async(std::launch::async, [&] {
            storage.Change(Add);
            storage.Sync();
        }));
    // Once this connection counts 11 riders, the first and ten new ones, all the changes are made,
    // though the first sync is still held.
    Database observer(file, Database::Use::Read);
    while (syncs == 0 || Count(observer) < 11) std::this_thread::sleep_for(1ms);
    auto read = std::async(std::launch::async, [&] { storage.Sync(); });
    EXPECT_EQ(read.wait_for(50ms), std::future_status::timeout) << "it tells what may still be lost";
    disk.count_down();
    for (auto& change : changes) change.get();
    read.get();
    // The held sync may have begun before some of the changes, so others may follow it. One for
    // each waiting call would make 11.
    EXPECT_LE(syncs, 3);
}

// Here his account is new, too.
TEST_F(StorageTest, WhoeverAsksWaitsForTheDiskOnce) {
    BackEnd::Storage storage(file);
    const BackEnd::Operations operations(storage, folder.path);
    TestClient player(operations);
    player.userId = player.password = "anna";
    storage.Change(Add);  // as above
    int syncs = 0;
    onSync = [&](int) { ++syncs; };
    player.Ask<ZarvoNet::API::UpdateUser>({"Anna"});
    EXPECT_EQ(player.Ask<ZarvoNet::API::Qrux::GetUser>({"anna"}).user.username, "Anna");
    EXPECT_EQ(syncs, 1);
}

// Here the system takes no more of any file, as when a disk is full.
TEST_F(StorageTest, CanBeReadOnAFullDisk) {
    const auto rank = [](Database& database) {
        return BackEnd::Board(database, "zone1-01").FindPlace("anna").rank;
    };
    const auto setTime = [](Database& database) {
        BackEnd::Board(database, "zone1-01").SetTime("anna", 40, std::nullopt);
    };
    BackEnd::Storage(file).Change(setTime);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // A write beyond the limit raises SIGXFSZ, which would end the program. When it is ignored,
    // the write merely fails.
    const auto signal = std::signal(SIGXFSZ, SIG_IGN);
    // The hard limit stays as it was, because an ordinary process could not raise it again
    // afterwards.
    const rlimit none{.rlim_cur = 1000, .rlim_max = usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    std::optional<BackEnd::Storage> storage;
    EXPECT_NO_THROW(storage.emplace(file));
    EXPECT_EQ(storage->Read(rank), 1);
    EXPECT_THROW(storage->Change(setTime), Database::NoRoom);
    const BackEnd::Operations operations(*storage, folder.path);
    TestClient player(operations);
    player.userId = player.password = "bert";  // is new here
    EXPECT_EQ(StatusOf(player.Send<ZarvoNet::API::UpdateUser>({"Bert"})),
              Quorvex::Net::ResponseStatus::INVALID_RESPONSE);
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, signal);
    // The same Storage must take changes again without being opened anew.
    EXPECT_NO_THROW(storage->Change(setTime));
    EXPECT_EQ(storage->Read(rank), 1);
}

}  // namespace
