#include "engine/core/Random.h"
#include "server/Board.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"

#include <algorithm>

#include <gtest/gtest.h>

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
