/*
 * Measures questions to the leaderboards on a real database in a temporary folder. The fixture
 * fills one board and times single queries on it with 100 and 100,000 riders, while the last
 * benchmark sends a whole request through Operations.
 */
#include "engine/core/Random.h"
#include "game/backend/api/Highscores.h"
#include "server/Board.h"
#include "server/Operations.h"
#include "server/Storage.h"
#include "tests/TemporaryFolder.h"

#include <benchmark/benchmark.h>

using BackEnd::Board;
using BackEnd::Database;

namespace {

// A board with so many times. What the game asks of it must take no longer on a large one.
class CrowdedBoard : public benchmark::Fixture {
public:
    // Adds only the riders that are still missing, starting at the number already on the board.
    // Going from 100 to 100,000 in the same storage thus adds 99,900.
    void SetUp(benchmark::State& state) override {
        storage.Change([&](Database& database) {
            Engine::Random random(1);
            for (int64_t i = Board(database, id).FindPlace("").players; i < state.range(0); ++i)
                Board(database, id).SetTime("rider" + std::to_string(i), 35 + random.Float(0, 45), {});
            // With 100 riders this is rider50, who exists because the loop has filled in all
            // numbers below the size.
            const std::string middle = "rider" + std::to_string(state.range(0) / 2);
            row = {*Board(database, id).FindTime(middle), middle};
        });
    }

    template <class Work>
    void Measure(benchmark::State& state, Work work) {
        // The whole loop runs within one Read, so entering it is not part of the measured time,
        // but making the Board is.
        storage.Read([&](Database& database) {
            for (auto _ : state) benchmark::DoNotOptimize(work(Board(database, id)));
        });
    }

    // Has to stand before the storage: members are destroyed in reverse order, so the database is
    // closed before its folder goes.
    const TemporaryFolder folder;
    BackEnd::Storage storage{folder.path / "server.sqlite"};
    const std::string id = "zone1-01";
    Board::Row row;
};

BENCHMARK_DEFINE_F(CrowdedBoard, FindPlace)(benchmark::State& state) {
    Measure(state, [&](const Board& board) { return board.FindPlace(row.userId).rank; });
}
BENCHMARK_REGISTER_F(CrowdedBoard, FindPlace)->Arg(100)->Arg(100'000);

BENCHMARK_DEFINE_F(CrowdedBoard, ListAround)(benchmark::State& state) {
    Measure(state, [&](const Board& board) { return board.ListAround(row, 25).size(); });
}
BENCHMARK_REGISTER_F(CrowdedBoard, ListAround)->Arg(100)->Arg(100'000);

// A player asks for his places on as many boards as he may name at once.
void TellPlaces(benchmark::State& state) {
    const TemporaryFolder folder;
    BackEnd::Storage storage(folder.path / "server.sqlite");
    const BackEnd::Operations operations(storage, folder.path);
    ZarvoNet::API::Qrux::GetLeaderboardRank::Request request;
    for (int i = 0; i < 200; ++i) request.boardIds.push_back("track" + std::to_string(i));
    // Puts 1000 riders on each of the 200 boards, 200,000 times in all, within a single change.
    storage.Change([&](Database& database) {
        Engine::Random random(1);
        for (const std::string& id : request.boardIds)
            for (int i = 0; i < 1000; ++i)
                Board(database, id).SetTime("rider" + std::to_string(i), 35 + random.Float(0, 45), {});
    });
    const std::string data = Engine::Json::Write(request, Engine::Json::Dialect::Wire);
    // The request is put in as JSON, not as a quoted string. The user rider500 is one of those who
    // have a time on every board.
    const std::string envelope = R"({"userId":"rider500","password":"secret","data":)" + data + "}";
    for (auto _ : state)
        benchmark::DoNotOptimize(
            operations.Answer("qrux/getleaderboardrank", envelope, "", {}, {.isOwner = true}));
}
BENCHMARK(TellPlaces)->Iterations(1000);

}  // namespace
