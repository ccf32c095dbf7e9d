/*
 * Plays versus matches as the game does, against a server inside the same program, and checks when
 * they end and who wins. Begin pairs two signed-in clients, fills the player's record and builds
 * the match from it, so it comes before whatever uses match, RunOf and Ride included. A test then
 * lets time go by with server.Pass, hands runs to the match or sets its flags, and sends requests
 * by hand for the other player or for another device. The promise from Play shows whether the
 * match is pending, resolved or rejected.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/TimeUtil.h"
#include "game/versus/VersusMatch.h"
#include "server/Riders.h"
#include "tests/server/ServerInside.h"
#include "tests/server/TestClient.h"

#include <cstdlib>

#include <gtest/gtest.h>

using namespace Engine;
using namespace ZarvoNet::API::Qrux::Versus;
using Record = ZarvoNet::Qrux::UserData::Versus;

namespace {

// The player in the program, and another one who sends his requests by hand.
class VersusMatchTest : public testing::Test {
protected:
    VersusMatchTest() {
        // The members are built before this body runs, so self has already signed in. The program
        // uses the same account, which lets self act as another device of the player.
        Service<ZarvoNet::GlobalSettings>().credential = {.userId = self.userId, .password = self.password};
    }

    void Ride(const TestClient& player, const std::string& challengeId, double time) {
        player.Upload<UpdateChallenge>({.challengeId = challengeId, .time = time}, RunOf(time).Serialize());
    }
    /// On the track of the match.
    Replay RunOf(double time) const { return MakeRun(time, match->challenge.levelId); }

    /// Both have found each other; gives the other one's side.
    Challenge Begin() {
        const auto start = BeginMatch(self, other);
        // The clock has to follow the server before timerStartedDate is taken from it, and the
        // record has to be filled before FromRecord reads it.
        Utils::TimeUtil::UpdateServerTime(Utils::TimeUtil::ServerMillisToDateTime(start.serverTime));
        Record::SetChallenge({.challenge = *start.challenge, .opponentChallenge = *start.opponentChallenge});
        UserDataManager::Get<Record>().data.timerStartedDate = Utils::TimeUtil::serverTime();
        match = VersusMatch::FromRecord(SceneObject::Create("Match"));
        return *start.opponentChallenge;
    }
    // Asks the server, not the match, so that a test can compare what the match reports with what
    // was booked.
    int Trophies() { return self.Ask<GetTrophies>().trophyCount.trophies; }

    Application application;
    ServerInside server{5};
    const TestClient self = TestClient(server.operations).SignIn();
    const TestClient other = TestClient(server.operations).SignIn();
    Ref<VersusMatch> match;
};

TEST_F(VersusMatchTest, BothSeeEachOthersNewerRunsAndOneWins) {
    const Challenge theirs = Begin();
    const auto played = match->Play();
    server.Pass(50);
    EXPECT_FALSE(match->opponentRun);
    Ride(other, theirs.id, 49);
    server.Pass(5);
    ASSERT_TRUE(match->opponentRun);
    EXPECT_FLOAT_EQ(match->opponentRun->header.finishTime, 49);
    EXPECT_EQ(match->opponentChallenge.finishTime, 49);

    match->TakeRun(RunOf(48.5));
    // The run of 48 meets a server that is down. The match has to keep it and send it again,
    // because afterwards the server must know 48 and not 48.5.
    server.isDown = true;
    match->TakeRun(RunOf(48));
    server.Pass(20);
    EXPECT_FALSE(match->isConnected);
    server.isDown = false;
    server.Pass(5);
    EXPECT_TRUE(match->isConnected);
    EXPECT_EQ(other.Ask<PollChallenge>({match->challenge.id}).challenge.finishTime, 48);

    match->isRiding = true;
    // By now 50 + 5 + 20 + 5 + 45 = 125 seconds have passed, more than the 120 of a match, yet it
    // stays pending for the ride under way.
    server.Pass(45);
    Ride(other, theirs.id, 47.5);
    EXPECT_TRUE(played.isPending());
    match->TakeRun(RunOf(47));  // began in time
    match->isRiding = false;
    server.Pass(4);
    EXPECT_TRUE(played.isPending());
    // His own ride is over, but the other player may still be on a last run, so the match waits
    // until the other's FinishChallenge arrives. Then 47 beats 47.5.
    EXPECT_GT(match->opponentSecondsLeft().value_or(0), 0);
    other.Ask<FinishChallenge>({theirs.id, match->challenge.id});
    server.Pass(4);
    ASSERT_TRUE(played.isResolved());
    EXPECT_EQ(match->challenge.trophiesWonOrLost, 10);
    EXPECT_EQ(match->opponentChallenge.finishTime, 47.5);
    EXPECT_FLOAT_EQ(match->opponentRun->header.finishTime, 47.5f);
    EXPECT_EQ(Trophies(), 10);
}

TEST_F(VersusMatchTest, WhoGivesUpLosesAndTheOtherHasWonWithAnyRun) {
    const Challenge theirs = Begin();
    match->isAway = true;
    // This run is much faster than the other's 50, yet giving up must take it out of the
    // comparison.
    match->TakeRun(RunOf(20));
    const auto played = match->Play();
    server.Pass(4);
    match->hasGivenUp = true;
    server.Pass(4);
    ASSERT_TRUE(played.isResolved());
    // CompareTo puts the better side lower: the winner below gets less than zero.
    EXPECT_GE(match->challenge.CompareTo(match->opponentChallenge), 0);
    Ride(other, theirs.id, 50);
    server.Pass(130, 0.25);
    const auto result = other.Ask<FinishChallenge>({theirs.id, match->challenge.id});
    EXPECT_EQ(result.myChallenge.trophiesWonOrLost, 10);
    EXPECT_LT(result.myChallenge.CompareTo(result.opponentChallenge), 0);
}

TEST_F(VersusMatchTest, NobodyWaitsForWhoHasGivenUp) {
    const Challenge theirs = Begin();
    Ride(other, theirs.id, 25);
    const auto played = match->Play();
    server.Pass(5);
    // Finishing after 5 seconds, long before time is up, means giving up. The match has to find
    // that out by itself.
    other.Ask<FinishChallenge>({theirs.id, match->challenge.id});
    server.Pass(8);
    EXPECT_TRUE(match->hasOpponentGivenUp);
    EXPECT_GT(match->timeLeft(), 0);  // he has to reach the finish
    // Any finish is enough now: 40 is slower than the other's 25, but it ends the time at once and
    // wins.
    match->TakeRun(RunOf(40));
    EXPECT_EQ(match->timeLeft(), 0);
    server.Pass(4);
    ASSERT_TRUE(played.isResolved());
    EXPECT_EQ(match->challenge.trophiesWonOrLost, 10);
}

TEST_F(VersusMatchTest, TheDeviceOnWhichThePlayerRidesEndsTheMatch) {
    const Challenge theirs = Begin();
    Ride(other, theirs.id, 30);
    match->isAway = match->isRiddenElsewhere = true;
    const auto played = match->Play();
    server.Pass(130, 0.25);
    other.Ask<FinishChallenge>({theirs.id, match->challenge.id});
    // Time is up and the opponent has finished, but a last run may still come from the other
    // device. It does, and its 29 beats 30.
    EXPECT_TRUE(played.isPending());
    Ride(self, match->challenge.id, 29);  // began in time
    self.Ask<FinishChallenge>({match->challenge.id, theirs.id});
    server.Pass(8, 0.25);
    ASSERT_TRUE(played.isResolved());
    EXPECT_EQ(match->challenge.trophiesWonOrLost, 10);

    Begin();
    match->isAway = match->isRiddenElsewhere = true;  // and switched off
    const auto forgotten = match->Play();
    // No device reports this time, so the match has to end without one.
    server.Pass(250, 0.25);
    EXPECT_TRUE(forgotten.isResolved());
}

TEST_F(VersusMatchTest, AMatchWaitsForAServerThatCannotAnswer) {
    using enum Quorvex::Net::ResponseStatus;
    const auto rename = [&](const std::string& from, const std::string& to) {
        server.storage.Change(
            [&](BackEnd::Database& database) { database.Run("ALTER TABLE " + from + " RENAME TO " + to); });
    };
    // The answer given while the table is missing is kept in problem and served again below. The
    // table has to be back before Begin, which needs it.
    rename("challenges", "damaged");
    const std::string problem = self.Send<PollChallenge>({"any"});
    rename("damaged", "challenges");
    EXPECT_EQ(StatusOf(problem), INVALID_RESPONSE);  // games believe all others

    Record& record = UserDataManager::Get<Record>().data;
    const auto fetch = [&] {
        record.currentChallenge.reset();  // the next start of the game
        const auto fetched = Record::FetchChallenges(Application::Current().helper());
        server.Pass(1);
        return fetched.isResolved();
    };
    for (const std::string& excuse :
         {problem, server.operations.Failure(INVALID_CREDENTIALS, "The account or its password is wrong"),
          std::string("502 Bad Gateway")}) {
        const Challenge theirs = Begin();
        // None of these answers says that the match is gone. It therefore stays pending long after
        // its time, and the record keeps its id, until real answers come again.
        server.excuse = excuse;
        match->isAway = true;
        match->TakeRun(RunOf(30));
        const auto played = match->Play();
        server.Pass(250, 0.25);
        EXPECT_TRUE(played.isPending()) << excuse;
        EXPECT_FALSE(fetch()) << excuse;
        EXPECT_EQ(record.currentChallengeId, match->challenge.id) << excuse;
        server.excuse.clear();
        server.Pass(8);
        EXPECT_TRUE(played.isResolved()) << excuse;
        EXPECT_EQ(match->challenge.trophiesWonOrLost, 10) << excuse;
    }
    // A table without the challenge does give a real answer, so here the fetch resolves and the id
    // is dropped.
    server.storage.Change([](BackEnd::Database& database) { database.Run("DELETE FROM challenges"); });
    EXPECT_TRUE(fetch());
    EXPECT_EQ(record.currentChallengeId, "");
}

TEST_F(VersusMatchTest, ARunThatWasNotSentCountsAfterTheNextStartOfTheGameUnlessHeGaveUp) {
    for (const bool hasGivenUp : {false, true}) {
        Begin();
        match->isAway = true;
        server.isDown = true;
        match->TakeRun(RunOf(30));
        match->hasGivenUp = hasGivenUp;
        match->Play();
        server.Pass(1);
        // Removing the object and resetting currentChallenge act as the end of the game. What the
        // server had not heard, the run or the giving up, must outlast both.
        match->object().RemoveNow();
        server.isDown = false;
        UserDataManager::Get<Record>().data.currentChallenge.reset();
        Record::FetchChallenges(Application::Current().helper());
        server.Pass(1);
        match = VersusMatch::FromRecord(SceneObject::Create("Match"));
        match->isAway = true;
        const auto played = match->Play();
        server.Pass(250, 0.25);
        EXPECT_TRUE(played.isResolved());
        EXPECT_EQ(match->challenge.finishTime.has_value(), !hasGivenUp);
        // The other player has no run, so the 30 wins 10 trophies. If that was given up, neither
        // side has a run and nothing changes.
        EXPECT_EQ(match->challenge.trophiesWonOrLost, hasGivenUp ? 0 : 10);
    }
}

TEST_F(VersusMatchTest, WhoGivesUpWithoutTheServerIsRidOfHisRunsAlone) {
    const auto giveUp = [&](double after) {
        Begin();
        match->isAway = true;
        server.isDown = true;
        match->TakeRun(RunOf(30));
        const auto played = match->Play();
        server.Pass(after, 0.05);
        match->hasGivenUp = true;
        server.Pass(1);
        return played;
    };
    // The waits put the giving up at different moments while the server cannot be reached. The
    // result has to be the same for each.
    for (const double after : {1.0, 1.5, 2.0, 2.5}) {
        const auto played = giveUp(after);
        server.Pass(250, 0.25);
        server.isDown = false;
        server.Pass(10, 0.05);
        EXPECT_TRUE(played.isResolved());
        EXPECT_FALSE(match->challenge.finishTime);
    }
    giveUp(1);
    match->object().RemoveNow();  // before the server has heard of it, he changes his mind
    server.isDown = false;
    // Built from the record without a fetch. The run of 30 stays gone, so 33 is expected although
    // it is slower.
    match = VersusMatch::FromRecord(SceneObject::Create("Match"));
    const auto played = match->Play();
    match->TakeRun(RunOf(33));
    server.Pass(250, 0.25);
    EXPECT_TRUE(played.isResolved());
    EXPECT_EQ(match->challenge.finishTime, 33);
}

TEST_F(VersusMatchTest, AllDevicesOfAPlayerSeeTheResultAgainstABot) {
    BackEnd::Riders::Invite(server.storage);
    const int64_t bot = self.Ask<MatchmakeBotChallenge>().botId;
    const std::string id = self.Ask<StartBotChallenge>({.botId = bot}).challenge->id;
    // Both rounds send the same requests and must get the same answers, so deleting may not take
    // the result from the second device.
    for (int device = 0; device < 2; ++device) {
        EXPECT_EQ(self.Ask<FinishBotChallenge>({id, bot}).myChallenge.status, Challenge::Status::Rewarded);
        EXPECT_TRUE(self.Ask<DeleteBotChallenge>({id}).isDeleted);
    }
    EXPECT_NE(self.Ask<StartBotChallenge>({.botId = bot}).challenge->id, id);
}

// Requests get lost, answers come late, twice, broken or never. QRUX_MATCHES sets how many matches there are.
TEST_F(VersusMatchTest, EveryMatchEndsOnceHoweverBadTheConnectionIs) {
    server.faults = {
        .unreachable = 0.1, .lost = 0.05, .twice = 0.1, .refused = 0.1, .broken = 0.05, .longestDelay = 3};
    const char* wanted = std::getenv("QRUX_MATCHES");
    const int matches = wanted ? std::atoi(wanted) : 25;
    Random random(11);
    int trophies = 0, unknown = 0, races = 0;
    for (int i = 0; i < matches; ++i) {
        const Challenge theirs = Begin();
        int ends = 0;
        const auto played = match->Play();
        played.Finally([&] { ++ends; });
        for (int event = random.Int(0, 8); event > 0; --event) {
            server.Pass(random.Int(1, 30), 0.25);
            const double time = 30 + 10 * random.Double();
            random.Int(0, 2) ? match->TakeRun(RunOf(time)) : Ride(other, theirs.id, time);
        }
        server.Pass(120, 0.25);
        if (random.Int(0, 2)) other.Ask<FinishChallenge>({theirs.id, match->challenge.id});
        // Waits at most 40 times 10 seconds, so a match that does not end fails the check below
        // instead of hanging the test.
        for (int waits = 0; played.isPending() && waits < 40; ++waits) server.Pass(10, 0.25);
        ASSERT_EQ(ends, 1) << "match " << i;
        // Late or doubled answers can still arrive now, and must not end the match again.
        server.Pass(30, 0.25);
        EXPECT_EQ(ends, 1) << "match " << i;
        unknown += played.isRejected();
        if (played.isResolved()) {
            EXPECT_EQ(match->challenge.status, Challenge::Status::Rewarded);
            EXPECT_EQ(match->challenge.trophiesBeforeChallenge, trophies);
            trophies = match->challenge.trophiesAfterChallenge();
            EXPECT_EQ(Trophies(), trophies) << "match " << i;
            const auto mine = self.Ask<PollChallenge>({match->challenge.id}).challenge;
            EXPECT_EQ(mine.trophiesWonOrLost, match->challenge.trophiesWonOrLost);
            ++races;
        }
        // A rejected match does not know its result, though the server may have booked one. The
        // count for the next match therefore comes from the server.
        trophies = Trophies();
        match->object().RemoveNow();
    }
    // With 25 matches the limit is 25 / 10 + 1 = 3, so at most two may end without a known result.
    EXPECT_LT(unknown, matches / 10 + 1);
    EXPECT_GT(races, 0);
}

}  // namespace
