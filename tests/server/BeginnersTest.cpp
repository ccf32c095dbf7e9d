/*
 * Lets simple computer riders race on levels, published tracks and a cup, and checks that the
 * server takes the time of every beginner who uploads such a run. Ride makes a few runs for each
 * track, and 24 accounts that share one address share these runs among them. The server's clock is
 * driven by hand, so the cup is chosen for a fixed day and time has to be advanced before its runs
 * are sent.
 */
#include "engine/core/Application.h"
#include "game/backend/api/Events.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/Tracks.h"
#include "game/economy/Catalogues.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/race/DriverRace.h"
#include "game/race/GameMode.h"
#include "game/race/PlayerAI.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "tests/TemporaryFolder.h"
#include "tests/game/economy/SmallTables.h"
#include "tests/server/TestClient.h"

#include <algorithm>

#include <gtest/gtest.h>

using namespace ZarvoNet::API::Qrux;
using namespace ZarvoNet::API::Qrux::Events;

namespace {

// Lets the throttle go once, or never.
class Beginner : public PlayerAI {
public:
    void SetNumber(int value) override { number = static_cast<float>(value); }
    PhysicsInput HandleInput() override {
        const float time = player->gameCore->raceClock.pausableTime;
        // With number 3 the throttle is let go from 3.0 to 3.3 seconds of the race. With 0 it is
        // held all the way once the gate is open.
        const bool isResting = number > 0 && time >= number && time < number + 0.3f;
        return {.throttle = player->isStartGateOpen() && !isResting};
    }

private:
    float number = 0;
};

std::vector<DriverRace::Run> Ride(const LevelData& level) {
    constexpr size_t riders = 4;
    constexpr float longest = 240;
    const DriverRace::Entry entry = [](GameMode& race) -> Player& {
        GameMode::Equipment worn;
        worn.bike = GameMode::Equipment::Bike::CreateBasic();
        return race.AddAI<Beginner>(worn);
    };
    // The same entry is used four times, so the riders can differ only by what the race gives
    // them, such as their number.
    return DriverRace::Race(level, std::vector(riders, entry), longest);
}

}  // namespace

// They are many, have one network and the same bike, and ride alike.
TEST(Beginners, AllHaveTheirTimes) {
    const Engine::Application application;
    ASSERT_EQ(LoadTables(Catalogues::Load), "");
    const TemporaryFolder folder;
    BackEnd::Storage storage(folder.path / "server.sqlite");
    BackEnd::Operations operations(storage, folder.path);
    const auto today = Engine::DateTime::FromDate(2026, 5, 6);
    operations.clock.DriveByHand(today);
    TestClient stranger(operations);
    stranger.ownerPassword.clear();
    stranger.address = "192.0.2.1";
    // The copies are made before anybody signs in, so each gets an account of its own but keeps
    // the address.
    std::vector<TestClient> beginners(24, stranger);
    for (TestClient& beginner : beginners) beginner.SignIn();

    const auto race = [&](const std::string& board, const LevelData& level) {
        const auto runs = Ride(level);
        for (size_t i = 0; i < beginners.size(); ++i) {
            // With four runs, beginners 0, 4, 8 and so on up to 20 send the very same replay, and
            // each must still get the time. A missing bestTime counts as 0 and fails.
            const Replay& run = runs[i % runs.size()].replay;
            const double time = run.header.finishTime;
            const auto answer =
                beginners[i].Upload<SetHighscore>({.boardIds = {board}, .time = time}, run.Serialize());
            EXPECT_NEAR(answer.bestTime.value_or(0), time, 0.001) << board;
        }
    };
    for (const char* id : {"zone1-01", "zone1-02", "zone1-03"}) race(id, BackEnd::GameData::ReadLevel(id));
    for (const float length : {60.0f, 200.0f, 500.0f}) {
        LevelData flat;
        flat.trackData.points.back()->position.x = length;
        const PublishLevel::Request request{.name = "Flat", .laps = 1, .environment = "Quarry"};
        race(beginners[0].Upload<PublishLevel>(request, LevelDataFormat::Write(flat)).levelId, flat);
    }
    const int64_t now = Utils::TimeUtil::ToServerMillis(today);
    const auto events = BackEnd::Calendar::List(now);
    const auto cup = std::ranges::find_if(events, [&](const RaceEvent& event) {
        return !event.unlimitedSessions && BackEnd::Calendar::IsUnderWay(event, now);
    });
    for (const TestClient& beginner : beginners) {
        beginner.Ask<EnterRaceEvent>({.eventId = cup->id});
        beginner.Ask<StartEventRace>({cup->id, 0});
    }
    // A run may take up to 240 seconds, so 300 leave room for it between the start of the event
    // race and the upload.
    operations.clock.Advance(300);
    race(cup->GetTrackBoardId(0), BackEnd::GameData::ReadLevel(cup->tracks[0]));
}
