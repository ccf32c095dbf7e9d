/*
 * Two riders get times on the boards of a track and of a running event, but only Anna's run was
 * ridden on that track. One review must then correct her times and the sum built on them, drop
 * Bo's, and leave alone an event that takes no times now.
 */
#include "game/backend/RaceEvent.h"
#include "game/foundation/TimeUtil.h"
#include "server/Board.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/OldTimes.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <algorithm>

#include <gtest/gtest.h>

using namespace BackEnd;

// A run of another track stands for one that was ridden before the track was changed.
TEST(OldTimes, GoWhenTheirRunsAreNoLongerPossible) {
    const TemporaryFolder folder;
    Storage storage(folder.path / "server.sqlite");
    const int64_t now = Utils::TimeUtil::ToServerMillis(Engine::DateTime::FromDate(2026, 5, 6));
    const auto events = Calendar::List(now);
    // A second track gives the overall sum a part that the review must not change.
    const auto cup = std::ranges::find_if(events, [&](const RaceEvent& event) {
        return event.tracks.size() > 1 && Calendar::IsUnderWay(event, now);
    });
    const auto isOver = [&](const RaceEvent& event) { return !Calendar::TakesTimes(event, now); };
    const auto oldEvent = std::ranges::find_if(events, isOver);
    ASSERT_TRUE(cup != events.end() && oldEvent != events.end());
    const std::string &level = cup->tracks[0], overall = cup->GetOverallBoardId();
    const std::vector boards{level, level + "|SE", "slow|" + level, cup->GetTrackBoardId(0)};

    storage.Change([&](Database& database) {
        // These runs lie under the names of their tracks, where the times of 60 set below refer to
        // them.
        for (const std::string& track : cup->tracks)
            database.Run("INSERT INTO blobs (key, data) VALUES (?, ?)", track,
                         Bytes{MakeRun(60, track).Serialize()});
        for (const auto& [rider, run] :
             {std::pair("anna", MakeRun(50, level)), {"bo", MakeRun(30, GameData::Levels().back())}}) {
            database.Run("INSERT INTO blobs (key, data) VALUES (?, ?)", rider, Bytes{run.Serialize()});
            // The board gets one second less than the run says, so the 50 expected for Anna shows
            // that the review reads the run itself.
            for (const std::string& board : boards)
                Board(database, board).SetTime(rider, run.header.finishTime - 1, rider);
            for (size_t track = 1; track < cup->tracks.size(); ++track)
                Board(database, cup->GetTrackBoardId(track)).SetTime(rider, 60, cup->tracks[track]);
            // The sum comes after the boards it is made from.
            Board(database, overall).SetSum(rider, cup->GetAllTrackBoardIds());
            Board(database, oldEvent->GetTrackBoardId(0)).SetTime(rider, 30, rider);
        }
    });
    const auto timesOn = [&](const std::string& board) {
        return storage.Read([&](Database& database) {
            return std::pair(Board(database, board).FindTime("anna"), Board(database, board).FindTime("bo"));
        });
    };
    OldTimes::Review(storage, now);
    for (const std::string& board : boards)
        EXPECT_EQ(timesOn(board), std::pair(std::optional(50.0), std::optional<double>())) << board;
    // With three tracks this is 50 + 60 * 2 = 170; Bo loses his sum along with his time on the
    // first track.
    const double sum = 50 + 60 * static_cast<double>(cup->tracks.size() - 1);
    EXPECT_EQ(timesOn(overall), std::pair(std::optional(sum), std::optional<double>()));
    EXPECT_TRUE(timesOn(oldEvent->GetTrackBoardId(0)).second);
}
