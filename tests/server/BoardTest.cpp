/*
 * Sets a thousand random times on a board and compares every place it reports with a plain sorted
 * list. The list is ordered by time and then by turn, so whoever reached a time first stands
 * before others with the same time.
 */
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
        std::map<std::string, std::pair<double, int>> times;  // with their turns
        int turn = 0;
        const auto rideAgain = [&] {
            const std::string userId = "rider" + std::to_string(random.Int(0, 300));
            // Many times are equal, many lie close together, and some are very slow.
            const double time = 40 + random.Int(0, 50) * (random.Int(0, 20) == 0 ? 99 : 0.0004);
            board.SetTime(userId, time, std::nullopt);
            // Setting the same time again keeps the old turn, while any other time, even a slower
            // one, takes a new turn.
            if (times[userId].first != time) times[userId] = {time, ++turn};
        };
        for (int i = 0; i < 1000; ++i) rideAgain();

        std::vector<std::pair<std::pair<double, int>, std::string>> sorted;
        for (const auto& [userId, time] : times) sorted.emplace_back(time, userId);
        std::ranges::sort(sorted);
        int64_t shared = 0;  // places before
        for (size_t place = 0; place < sorted.size(); ++place) {
            const auto& [time, userId] = sorted[place];
            const auto found = board.FindPlace(userId);
            EXPECT_EQ(found.rank, static_cast<int64_t>(place) + 1);
            EXPECT_EQ(found.players, static_cast<int64_t>(sorted.size()));
            // Grows by one for each different time: 40, 40 and 40.0004 have the ranks 1, 2 and 3
            // but the shared places 1, 1 and 2.
            shared += place == 0 || sorted[place - 1].first.first < time.first;
            EXPECT_EQ(board.FindSharedPlace(userId).rank, shared);
            const auto rows = board.ListAround({time.first, userId}, 7);
            // Three rows before the player and three after, moved inwards at the ends: place 1
            // begins at 0, and the last place begins at size - 7.
            const size_t first = std::min(place - std::min<size_t>(place, 3), sorted.size() - 7);
            ASSERT_EQ(rows.size(), 7u);
            for (size_t i = 0; i < rows.size(); ++i) EXPECT_EQ(rows[i].userId, sorted[first + i].second);
        }
    });
}
