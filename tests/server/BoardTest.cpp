#include "engine/core/Random.h"
#include "server/Leagues.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"

#include <algorithm>
#include <csignal>

#include <gtest/gtest.h>
#include <sys/resource.h>

using BackEnd::Board;

// The counts beside the scores must always say what counting the scores would.
TEST(Board, KnowsEveryPlaceWhateverHappensToTheTimes) {
    const TemporaryFolder folder;
    BackEnd::Storage storage(folder.path / "server.sqlite");
    storage.Change([](BackEnd::Database& database) {
        Engine::Random random(5);
        Board board(database, "zone1-01");
        std::map<std::string, std::pair<double, int>> times;  // with their turns
        int turn = 0;
        const auto rideAgain = [&] {
            const std::string userId = "rider" + std::to_string(random.Int(0, 300));
            // Many times are equal, many lie close together, and some are very slow.
            const double time = 40 + random.Int(0, 50) * (random.Int(0, 20) == 0 ? 99 : 0.0004);
            board.SetTime(userId, time, std::nullopt);
            if (times[userId].first != time) times[userId] = {time, ++turn};
        };
        for (int i = 0; i < 1000; ++i) rideAgain();

        std::vector<std::pair<std::pair<double, int>, std::string>> sorted;
        for (const auto& [userId, time] : times) sorted.emplace_back(time, userId);
        std::ranges::sort(sorted);
        for (size_t place = 0; place < sorted.size(); ++place) {
            const auto& [time, userId] = sorted[place];
            const auto found = board.FindPlace(userId);
            EXPECT_EQ(found.rank, static_cast<int64_t>(place) + 1);
            EXPECT_EQ(found.players, static_cast<int64_t>(sorted.size()));
            const auto rows = board.ListAround({time.first, userId}, 7);
            const size_t first = std::min(place - std::min<size_t>(place, 3), sorted.size() - 7);
            ASSERT_EQ(rows.size(), 7u);
            for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i].userId, sorted[first + i].second);
        }
    });
}

TEST(Board, KnowsTheTimesOfAnOlderDatabase) {
    const TemporaryFolder folder;
    const auto file = folder.path / "server.sqlite";
    BackEnd::Storage(file).Change([](BackEnd::Database& database) {
        database.Run("INSERT INTO blobs (key, data) VALUES ('run', x'')");
        for (int i = 0; i < 10; ++i)
            Board(database, "zone1-01").SetTime("rider" + std::to_string(i), 40 + i % 3, "run");
        database.Execute(
            "DROP TABLE boards; DROP TABLE boardSeconds; CREATE TABLE scoreCounts (boardId TEXT); "
            "PRAGMA user_version = 1");
    });
    BackEnd::Storage(file).Read([](BackEnd::Database& database) {
        const Board board(database, "zone1-01");
        EXPECT_EQ(board.FindPlace("rider4").rank, 6);
        EXPECT_EQ(board.FindPlace("nobody").rank, 0);
        EXPECT_EQ(board.FindPlace("nobody").players, 10);
        EXPECT_TRUE(database.Find<int>("SELECT 1 FROM blobs"));
    });
}

// Those of the last version lack columns, and overall times stand in them for some of an event's tracks.
TEST(Storage, BringsAnOlderDatabaseUpToDate) {
    const TemporaryFolder folder;
    const auto file = folder.path / "server.sqlite";
    BackEnd::Storage(file).Change([](BackEnd::Database& database) {
        for (const char* track : {"event12|a", "event12|b"})
            Board(database, track).SetTime("anna", 40, "run");
        Board(database, "event12|a").SetTime("rider1", 30, "run");
        for (const char* overall : {"event12|overall", "event12|overall|SE"}) {
            Board(database, overall).SetTime("anna", 80, std::nullopt);
            Board(database, overall).SetTime("rider1", 30, std::nullopt);
        }
        database.Execute(
            "INSERT INTO versusPlayers (userId, trophies, matches) VALUES ('anna', 50, 7);"
            "ALTER TABLE versusPlayers DROP COLUMN pace;"
            "ALTER TABLE versusPlayers ADD COLUMN hasWonLast INTEGER NOT NULL DEFAULT 1;"
            "ALTER TABLE bots RENAME COLUMN strength TO isHard;"
            "ALTER TABLE eventRaces DROP COLUMN began;"
            "ALTER TABLE levelPlayers DROP COLUMN countedUntil;"
            "PRAGMA user_version = 2");
    });
    BackEnd::Storage(file).Change([](BackEnd::Database& database) {
        for (const char* overall : {"event12|overall", "event12|overall|SE"}) {
            EXPECT_EQ(Board(database, overall).FindTime("anna"), 80);
            EXPECT_EQ(Board(database, overall).FindPlace("anna").players, 1);
        }
        EXPECT_EQ(BackEnd::Leagues::Find(database, "anna").trophies, 50);
        database.Execute("SELECT strength, began, countedUntil FROM bots, eventRaces, levelPlayers");
    });
}

TEST(Storage, LeavesADatabaseOfANewerServerAlone) {
    const TemporaryFolder folder;
    const auto file = folder.path / "server.sqlite";
    BackEnd::Storage(file).Change([](BackEnd::Database& database) {
        database.Execute("CREATE TABLE future (x); PRAGMA user_version = 999");
    });
    EXPECT_THROW(BackEnd::Storage{file}, std::runtime_error);
    EXPECT_EQ(BackEnd::Database(file).Find<int>("PRAGMA user_version"), 999);
}

// Here the system takes no more of any file, as when a disk is full.
TEST(Storage, CanBeReadOnAFullDisk) {
    const TemporaryFolder folder;
    const auto file = folder.path / "server.sqlite";
    const auto rank = [](BackEnd::Database& database) {
        return Board(database, "zone1-01").FindPlace("anna").rank;
    };
    const auto setTime = [](BackEnd::Database& database) {
        Board(database, "zone1-01").SetTime("anna", 40, std::nullopt);
    };
    BackEnd::Storage(file).Change(setTime);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const auto signal = std::signal(SIGXFSZ, SIG_IGN);
    const rlimit none{.rlim_cur = 1000, .rlim_max = usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    std::optional<BackEnd::Storage> storage;
    EXPECT_NO_THROW(storage.emplace(file));
    EXPECT_EQ(storage->Read(rank), 1);
    EXPECT_THROW(storage->Change(setTime), BackEnd::Database::NoRoom);
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, signal);
    EXPECT_NO_THROW(storage->Change(setTime));
    EXPECT_EQ(storage->Read(rank), 1);
}
