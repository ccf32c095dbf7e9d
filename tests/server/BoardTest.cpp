#include "engine/core/Random.h"
#include "server/Board.h"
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
        std::map<std::string, double> times;
        const auto rideAgain = [&] {
            const std::string userId = "rider" + std::to_string(random.Int(0, 300));
            // Many times are equal, many lie close together, and some are very slow.
            const double time = 40 + random.Int(0, 50) * (random.Int(0, 20) == 0 ? 99 : 0.0004);
            board.SetTime(userId, times[userId] = time, std::nullopt);
        };
        for (int i = 0; i < 1000; ++i) rideAgain();

        std::vector<std::pair<double, std::string>> sorted;
        for (const auto& [userId, time] : times) sorted.emplace_back(time, userId);
        std::ranges::sort(sorted);
        for (size_t place = 0; place < sorted.size(); ++place) {
            const auto& [time, userId] = sorted[place];
            const auto found = board.FindPlace(userId);
            EXPECT_EQ(found.rank, static_cast<int64_t>(place) + 1);
            EXPECT_EQ(found.players, static_cast<int64_t>(sorted.size()));
            const auto rows = board.ListAround({time, userId}, 7);
            const size_t first = std::min(place - std::min<size_t>(place, 3), sorted.size() - 7);
            ASSERT_EQ(rows.size(), 7u);
            for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i].userId, sorted[first + i].second);
        }
    });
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
