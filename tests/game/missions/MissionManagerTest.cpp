/*
 * Checks daily goals and career challenges, first single goals that hear race events, then the
 * manager with its tables, the player's record and a clock that tests move on by days. A goal
 * keeps two numbers: what the running race has brought so far, and what is stored once a race is
 * won. The manager hands out goals, passes race events on to them, pays rewards and notes finished
 * challenges. The tests read and write the player's record directly to set up a state or to see
 * what the manager has done.
 */
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/services/GameABTests.h"
#include "tests/game/economy/EconomyTest.h"
#include "tests/game/economy/SmallTables.h"

using Engine::DateTime;
using Engine::TimeSpan;
using Kind = MissionEvent::Kind;
using ZarvoNet::Qrux::UserData::Missions;
using ZarvoNet::Qrux::UserData::Onboarding;
using ZarvoNet::Qrux::UserData::PlayerProgression;

namespace {

class MissionManagerTest : public EconomyTest {
protected:
    // Loading gives back an error text, so an empty one means that the tables were read.
    MissionManagerTest() { EXPECT_EQ(LoadTables(MissionManager::Load), ""); }

    // A reference to the live record: what a test writes here is what the manager works with next.
    static Missions& record() { return UserDataManager::Get<Missions>().data; }
    static void ExplainGoals() {
        // Until this is set, a player keeps the two fixed goals of a beginner, however many days
        // pass.
        UserDataManager::Get<Onboarding>().data.career.hasExplainedDailyGoalsMainMenuRace = true;
    }
    static std::string Types() {
        // One line for each goal, in the order of the record, so one comparison covers kinds,
        // order and progress.
        std::string types;
        for (const DailyGoal& goal : record().dailyGoals)
            types += goal.type + ' ' + goal.progressText() + '\n';
        return types;
    }
    static void Finish(bool isWon) {
        MissionManager::OnRaceEvent({.kind = Kind::FinishRace, .didPlayerWin = isWon});
    }
};

}  // namespace

TEST(DailyGoal, SomeHaveToBeReachedWithinARaceOrATrick) {
    const MissionEvent shortJump{.kind = Kind::AirTimeCompleted, .seconds = 1.5f};
    const MissionEvent longJump{.kind = Kind::AirTimeCompleted, .seconds = 2.2f};
    const MissionEvent backflip{.kind = Kind::BackflipCompleted}, frontflip{.kind = Kind::FrontflipCompleted};
    const MissionEvent won{.kind = Kind::FinishRace, .didPlayerWin = true}, lost{.kind = Kind::FinishRace};
    // The amount is 2 in each row. Two jumps of 1.5 seconds do not make one of 2, but add up
    // within one race. A lost race brings nothing. With both flips the goal is two of each, so
    // three backflips and one frontflip count as 2 + 1 of 4.
    const struct {
        const char* type;
        std::vector<MissionEvent> events;
        const char* progress;
    } cases[] = {
        {"Airtime in One Jump", {shortJump, shortJump, won}, "0/2"},
        {"Airtime in One Jump", {longJump, shortJump, lost}, "0/2"},
        {"Airtime in One Jump", {longJump, shortJump, won}, "2/2"},
        {"Airtime in One Race", {shortJump, won, shortJump, won}, "0/2"},
        {"Airtime in One Race", {shortJump, shortJump, won}, "2/2"},
        {"Flips Done", {backflip, won, frontflip, won}, "2/2"},
        {"Both Flips Done", {backflip, backflip, backflip, frontflip, won}, "3/4"},
        {"Both Flips Done", {backflip, backflip, won, frontflip, frontflip, won}, "4/4"},
    };
    for (const auto& [type, events, progress] : cases) {
        DailyGoal goal = DailyGoalBlueprint{.triggerType = type, .triggerAmount = 2}.Create({});
        for (const MissionEvent& event : events) goal.Hear(event);
        EXPECT_EQ(goal.progressText(), progress) << type;
        // Complete means that the stored progress is full; what the running race has brought is
        // not enough.
        EXPECT_EQ(goal.isCompleted, goal.storedProgress() == 1) << type;
    }
    EXPECT_EQ(DailyGoal{.type = "Career Wins"}.kind(), "WinCareerRacesDailyGoal");
}

TEST(DailyGoal, KeepsWhatHappenedInAWonRace) {
    DailyGoal flips{.type = "Backflips Done", .amount = 5};
    const auto race = [&](int count, bool isWon) {
        for (int i = 0; i < count; ++i) flips.Hear({.kind = Kind::BackflipCompleted});
        // Read before the finish, while it still holds the stored number plus this race. In the
        // lost race that is 4 + 3, cut off at the amount of 5, while 4 stays stored.
        const float current = flips.current;
        flips.Hear({.kind = Kind::FinishRace, .didPlayerWin = isWon});
        return std::pair(current, flips.stored);
    };
    EXPECT_EQ(race(4, true), std::pair(4.0f, 4.0f));
    EXPECT_EQ(race(3, false), std::pair(5.0f, 4.0f));
    EXPECT_FALSE(flips.isCompleted);
    EXPECT_EQ(race(1, true), std::pair(5.0f, 5.0f));
    EXPECT_TRUE(flips.isCompleted);

    DailyGoal air{.type = "Airtime", .amount = 10};
    air.Hear({.kind = Kind::AirTimeCompleted, .seconds = 7.4f});
    // Throws away the first 7.4 seconds. Had they stayed, the next jump would fill the goal with
    // 14.8; instead the text shows 7, the fraction cut off.
    air.Hear({.kind = Kind::AbortCurrentRace});
    EXPECT_EQ(air.current, 0);
    air.Hear({.kind = Kind::AirTimeCompleted, .seconds = 7.4f});
    air.Hear({.kind = Kind::FinishRace, .didPlayerWin = true});
    EXPECT_EQ(air.progressText(), "7/10");
}

TEST_F(MissionManagerTest, GoalsEndAtTheResetTime) {
    const DateTime day = DateTime::FromDate(2026, 6, 1);
    // Hours are counted from the start of the day. Goals end at the next reset after they came,
    // even if that is only minutes away: 23.9 gives 24. Those that come exactly at the reset last
    // a full day, and 13:00 with a reset at noon gives noon of the next day, 36.
    for (const auto& [reset, received, hours] :
         {std::tuple("00:00", 23.9, 24), {"00:00", 0.0, 24}, {"12:00", 11.0, 12}, {"12:00", 13.0, 36}}) {
        RemoteConfigurableObject::SetValues({{"daily_goals_reset_time", reset}});
        EXPECT_EQ(MissionManager::GetUniversalDailyGoalExpireTime(day + TimeSpan::Hours(received)),
                  day + TimeSpan::Hours(hours))
            << reset << received;
    }
}

TEST_F(MissionManagerTest, BringsGoalsForTheLevelEveryDay) {
    MissionManager::RefreshDailyGoals();
    EXPECT_EQ(Types(), "Career Wins 0/2\nBackflips Done 0/5\n");  // a new player's own
    // The days alone change nothing as long as the goals have not been explained: there are still
    // two.
    Wait(TimeSpan::Days(2));
    MissionManager::RefreshDailyGoals();
    EXPECT_EQ(record().dailyGoals.size(), 2u);

    ExplainGoals();
    Wait(TimeSpan::Days(1));
    MissionManager::RefreshDailyGoals();
    const std::string first = Types();
    EXPECT_TRUE(first.ends_with("Complete All Goals 0/2\n")) << first;  // versus is still closed
    // A second call on the same day must leave the goals as they are, or progress would be lost.
    MissionManager::RefreshDailyGoals();
    EXPECT_EQ(Types(), first);

    UserDataManager::Get<PlayerProgression>().data.level = 2;
    Wait(TimeSpan::Days(1));
    MissionManager::RefreshDailyGoals();
    EXPECT_NE(Types(), first);
}

TEST_F(MissionManagerTest, WhoRidesOnPastTheResetWorksOnTheNewGoals) {
    ExplainGoals();
    MissionManager::RefreshDailyGoals();
    Wait(TimeSpan::Days(1));
    // No refresh has run since the day changed. The manager has to bring the new goals itself
    // before it counts the win, so the win lands on them and the refresh below finds nothing to
    // do.
    MissionManager::OnWinCareerRace();
    const std::string goals = Types();
    EXPECT_TRUE(goals.starts_with("Career Wins 1/")) << goals;
    MissionManager::RefreshDailyGoals();
    EXPECT_EQ(Types(), goals);
}

TEST_F(MissionManagerTest, ADeviceWithTheGoalsOfYesterdayLeavesThoseOfTodayAlone) {
    Missions yesterday, today;
    for (Missions* side : {&yesterday, &today}) {
        const DateTime received = DateTime::FromDate(2026, 6, side == &today ? 2 : 1);
        side->receivedDailyMissionsTime = received;
        side->dailyGoals.push_back(
            DailyGoalBlueprint{.triggerType = "Career Wins", .triggerAmount = 2}.Create(received));
    }
    today.dailyGoals.front().SetStored(1);
    Missions joined = yesterday;  // it was saved last
    // The joined record already has the later time but still the older goals, so its own time does
    // not tell which goals are newer. Join has to look at both sides. The goals differ only in
    // their day and in the 1 stored today, which the last check looks for.
    joined.receivedDailyMissionsTime = today.receivedDailyMissionsTime;
    joined.Join(yesterday, today);
    ASSERT_EQ(joined.dailyGoals.size(), 1u);
    EXPECT_EQ(joined.dailyGoals.front().stored, 1);
}

TEST_F(MissionManagerTest, PaysOnceForWhatIsDone) {
    ExplainGoals();
    MissionManager::RefreshDailyGoals();
    // Kept as a key, so the same goal can be claimed after a refresh has changed the list.
    const DailyGoal::Key goal = record().dailyGoals[0].key();
    // An unfinished goal gives no reward.
    EXPECT_EQ(MissionManager::ClaimReward(goal), std::nullopt);
    while (!record().dailyGoals[0].isCompleted) MissionManager::OnWinCareerRace();
    EXPECT_TRUE(Types().ends_with("Complete All Goals 1/2\n")) << Types();

    // It waits for its claim, also when its day is over, and goes with the next day.
    Wait(TimeSpan::Days(1));
    MissionManager::RefreshDailyGoals();
    const int64_t before = wallet().softAmount();
    const auto reward = MissionManager::ClaimReward(goal);
    ASSERT_TRUE(reward);
    EXPECT_EQ(wallet().softAmount(), before + reward->soft);
    // The second claim finds nothing to pay and leaves the wallet alone.
    EXPECT_EQ(MissionManager::ClaimReward(goal), std::nullopt);
    EXPECT_EQ(wallet().softAmount(), before + reward->soft);
}

TEST_F(MissionManagerTest, RecordsTheChallengesOfAWonRace) {
    const std::string track = "zone1-01";  // no crash, a backflip, two seconds in the air
    // Starts the challenges afresh, flies one backflip and crosses the line without a crash. That
    // meets two of the three challenges, as there is no time in the air.
    const auto race = [&] {
        MissionManager::InitializeCurrentCareerTrackChallenges(track);
        MissionManager::BeforeTrickDetection({.deltaTime = 0.1f, .timeSinceRespawn = 9});
        MissionManager::OnRaceEvent({.kind = Kind::BackflipCompleted});
        MissionManager::OnRaceEvent({.kind = Kind::CrossFinishLine});
    };
    race();
    race();  // the first one was lost
    // Crossing the line records nothing by itself. Challenges enter the record only when the
    // completed ones are calculated, which is not done for a lost race, and the next start drops
    // them.
    EXPECT_TRUE(record().completedTrackChallenges.empty());
    EXPECT_EQ(MissionManager::CalculateCurrentCompletedCareerTrackChallenges().size(), 2u);
    EXPECT_EQ(record().completedTrackChallenges, (std::vector<std::string>{"1_1_1", "1_1_2"}));
    race();
    // The same race again meets the same challenges, but those already in the record are not
    // reported a second time.
    EXPECT_TRUE(MissionManager::CalculateCurrentCompletedCareerTrackChallenges().empty());
}

TEST_F(MissionManagerTest, ForgetsJumpsRightAfterAFall) {
    record().dailyGoals = {{.type = "Airtime", .amount = 10}};
    // The limit lies between 2.4 and 2.6 seconds after the respawn. The frame has to come before
    // the event, since it tells the manager how long ago the fall was.
    for (const auto& [timeSinceRespawn, counted] : {std::pair(2.4f, 0.0f), {2.6f, 2.0f}}) {
        MissionManager::BeforeTrickDetection({.timeSinceRespawn = timeSinceRespawn});
        MissionManager::OnRaceEvent({.kind = Kind::AirTimeCompleted, .seconds = 2});
        EXPECT_EQ(record().dailyGoals[0].current, counted);
    }
    Finish(true);
    EXPECT_EQ(record().dailyGoals[0].stored, 2);
}
