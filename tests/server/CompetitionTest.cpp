/*
 * Sends requests straight to the server's operations and checks the rules of versus matches, bots,
 * the calendar, cups and tournaments. The clock moves only when a test calls Pass, so minutes or
 * years go by at once and deadlines fall exactly where a test puts them. A versus match takes the
 * same path each time: both players search, both start, they upload runs, and then they ask for
 * the finish. Many requests are sent twice or out of order on purpose, since repeating one must
 * not change what was booked.
 */
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Events.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/api/Tournament.h"
#include "game/backend/api/Tracks.h"
#include "game/backend/api/Versus.h"
#include "game/levels/LevelData.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <set>

#include <gtest/gtest.h>

using namespace ZarvoNet::API::Qrux;
using namespace ZarvoNet::API::Qrux::Versus;
using namespace ZarvoNet::API::Qrux::Events;
using Status = Challenge::Status;
using enum Quorvex::Net::ResponseStatus;

namespace {

// Players without a network, and a clock that passes two minutes at once.
class CompetitionTest : public testing::Test {
protected:
    CompetitionTest() {
        // The clock has to be set before Now asks for it, or began would belong to another time
        // than the searches.
        operations.clock.DriveByHand(Engine::DateTime::FromDate(2026, 5, 6));
        began = Now();
    }

    template <class Operation>
    auto Ask(const TestClient& player, const typename Operation::Request& request = {}) {
        return player.Ask<Operation>(request);
    }
    TestClient SignIn() { return TestClient(operations).SignIn(); }
    void Pass(double seconds) { operations.clock.Advance(seconds); }

    // Sends a run, and says whether the server has taken it.
    bool Ride(const TestClient& player, const std::string& challengeId, std::optional<double> time) {
        const UpdateChallenge::Request request{.challengeId = challengeId, .time = time, .distance = 100};
        // The replay has to be on the track of the challenge, so the server is asked for its level
        // first. Without a time the request reports only a distance, while the replay itself is
        // made with 60 seconds.
        const std::string levelId = Ask<PollChallenge>(player, {challengeId}).challenge.levelId;
        const Replay run = MakeRun(time.value_or(60), levelId);
        return player.Upload<UpdateChallenge>(request, run.Serialize()).improvedScore;
    }
    int64_t Now() { return Ask<ZarvoNet::API::GetServerTime>(TestClient(operations)).serverTime; }
    auto Search(const TestClient& player) {
        // Every player claims to have searched since began. A test therefore lengthens all
        // searches at once, either by passing time or by moving began back.
        return Ask<MatchmakeChallenge>(player, {.initialRequestTime = began});
    }
    int Trophies(const TestClient& player) { return Ask<GetTrophies>(player).trophyCount.trophies; }

    const TemporaryFolder folder;
    // Storage lies in the folder and operations works on storage, so this order matters both for
    // building and for taking down.
    BackEnd::Storage storage{folder.path / "server.sqlite"};
    BackEnd::Operations operations{storage, folder.path};
    int64_t began = 0;  // of everybody's search for an opponent
};

TEST_F(CompetitionTest, TwoPlayersMeetAndTheFasterOneWinsOnce) {
    const TestClient anna = SignIn(), bo = SignIn();
    EXPECT_EQ(Search(anna).opponentUserId, "");
    const auto found = Search(bo);
    EXPECT_EQ(found.opponentUserId, anna.userId);
    // Anna learns of the pairing only by searching again, since bo was not there the first time.
    EXPECT_EQ(Search(anna).levelId, found.levelId);

    // A start gives no challenges until both players have asked for it. That is not a
    // cancellation, so she simply asks again.
    const auto early = Ask<StartChallenge>(anna, {bo.userId});
    EXPECT_FALSE(early.challenge || early.opponentChallenge);
    EXPECT_FALSE(early.canceled);
    const auto other = Ask<StartChallenge>(bo, {anna.userId});
    const auto start = Ask<StartChallenge>(anna, {bo.userId});
    const auto again = Ask<StartChallenge>(anna, {bo.userId});
    EXPECT_EQ(start.challenge->levelId, found.levelId);
    EXPECT_EQ(again.challenge->id, start.challenge->id);
    EXPECT_EQ(other.challenge->id, start.opponentChallenge->id);
    // The player's own challenge comes first and the opponent's second.
    const FinishChallenge::Request ofAnna{start.challenge->id, other.challenge->id},
        ofBo{other.challenge->id, start.challenge->id};

    EXPECT_TRUE(Ride(anna, start.challenge->id, std::nullopt));
    EXPECT_TRUE(Ride(anna, start.challenge->id, 40));
    // 41 is slower than her 40, so the upload is not an improvement and the better time stays.
    EXPECT_FALSE(Ride(anna, start.challenge->id, 41));
    EXPECT_TRUE(Ride(bo, other.challenge->id, 39.5));
    EXPECT_FALSE(Ride(bo, start.challenge->id, 1));  // not his
    EXPECT_EQ(Ask<PollChallenge>(anna, {other.challenge->id}).challenge.finishTime, 39.5);

    Pass(125);
    // After 125 seconds the time is up, but bo has not reported yet and may still be riding.
    // Anna's side is only Finished until he reports or the seconds left run out.
    const auto waiting = Ask<FinishChallenge>(anna, ofAnna);
    EXPECT_EQ(waiting.myChallenge.status, Status::Finished);
    EXPECT_GT(waiting.secondsToFinishLastRace, 0);
    // The second round repeats everything after a deletion. The status, the race count and the
    // trophies must stay as they were, so a result is booked once and outlives the deletion.
    for (int i = 0; i < 2; ++i) {
        const auto won = Ask<FinishChallenge>(bo, ofBo);
        EXPECT_EQ(won.myChallenge.status, Status::Rewarded);
        EXPECT_EQ(won.myChallenge.trophiesWonOrLost, 10);
        EXPECT_EQ(won.raceCount, 1);
        EXPECT_EQ(Trophies(bo), 10);
        EXPECT_EQ(Ask<FinishChallenge>(anna, ofAnna).myChallenge.status, Status::Rewarded);
        // She has lost, but had no trophies that could be taken.
        EXPECT_EQ(Trophies(anna), 0);
        EXPECT_TRUE(Ask<DeleteChallenge>(bo, ofBo).isDeleted);
    }
    EXPECT_EQ(Ask<GetVersusLeaderboard>(anna, {.tier = 1}).scores.at(0).user.userId, bo.userId);
}

// He has loaded the race for 20 seconds, and begun his last run when his time was nearly over.
TEST_F(CompetitionTest, TheLastRunCountsAlsoWhenItTakesItsTime) {
    const TestClient anna = SignIn(), bo = SignIn();
    const auto start = BeginMatch(anna, bo);
    const std::string &mine = start.challenge->id, &theirs = start.opponentChallenge->id;
    EXPECT_TRUE(Ride(anna, mine, 90));
    // Together 229.5 seconds: 20 for loading, 120 for the match and 89.5 for a run begun at its
    // very end. Anna's finish must not close the match yet, because the 89.5 that bo sends next
    // beats her 90.
    Pass(20 + 120 + 89.5);
    EXPECT_EQ(Ask<FinishChallenge>(anna, {mine, theirs}).myChallenge.status, Status::Finished);
    EXPECT_TRUE(Ride(bo, theirs, 89.5));
    EXPECT_EQ(Ask<FinishChallenge>(bo, {theirs, mine}).myChallenge.trophiesWonOrLost, 10);
}

TEST_F(CompetitionTest, PlayersOfLikeTrophiesMeetFirst) {
    const TestClient master = SignIn(), anna = SignIn(), bo = SignIn();
    storage.Change([&](BackEnd::Database& database) {
        BackEnd::Leagues::Set(database, master.userId, {.trophies = 1000});
    });
    Search(master);
    // The master is already waiting, but 1000 trophies are too far from none, so anna finds nobody
    // and bo then finds her.
    EXPECT_EQ(Search(anna).opponentUserId, "");
    EXPECT_EQ(Search(bo).opponentUserId, anna.userId);
    Pass(2.6);  // nobody else is there
    // All searches now count as 2.6 seconds old, the newcomer's too, and after that the difference
    // in trophies no longer keeps them apart.
    Search(master);
    EXPECT_EQ(Search(SignIn()).opponentUserId, master.userId);
}

// Whatever is lost, repeated or never sent: when time is up everybody gets one result, and both the same.
TEST_F(CompetitionTest, EveryMatchEndsOnceAndAlikeForBoth) {
    const TestClient players[] = {SignIn(), SignIn()};
    int trophies[] = {0, 0};
    Engine::Random random(7);
    for (int match = 1; match <= 60; ++match) {
        began = Now() - 3000;  // by now their trophies do not matter
        for (const int i : {0, 1}) Search(players[i]);
        Challenge sides[2];
        // The first player's first start comes before the second one's and gives nothing, so he
        // asks again at the end. Otherwise his side would have no id.
        for (const int i : {0, 1, 0})
            sides[i] =
                Ask<StartChallenge>(players[i], {players[1 - i].userId}).challenge.value_or(Challenge());
        const auto finish = [&](int i) {
            return Ask<FinishChallenge>(players[i], {sides[i].id, sides[1 - i].id});
        };
        for (int step = random.Int(0, 12); step > 0; --step) {
            const int i = random.Int(0, 2);
            Pass(random.Int(0, 40));
            // Int leaves out its upper bound, so one step in four is a finish and the others are
            // runs of 30 to 49 whole seconds. Equal times can come up, and then nobody wins.
            random.Int(0, 4) == 0 ? void(finish(i)) : void(Ride(players[i], sides[i].id, random.Int(30, 50)));
        }
        // Longer than the match and any last run, so the results are now final. The extra finish
        // makes the first player's next one a repetition.
        Pass(300);
        finish(0);
        int changes[2];
        for (const int i : {0, 1}) {
            const auto result = finish(i);
            EXPECT_EQ(result.myChallenge.status, Status::Rewarded);
            EXPECT_EQ(result.raceCount, match);
            changes[i] = result.myChallenge.trophiesWonOrLost;
            // The sum kept here has to match the server after every match, so a change booked
            // twice or left out shows at once.
            EXPECT_EQ(Trophies(players[i]), trophies[i] += changes[i]);
        }
        // One wins and the other loses what he has, or nobody does either.
        EXPECT_TRUE(changes[0] == 0 || changes[1] == 0 || changes[0] * changes[1] < 0) << match;
    }
}

TEST_F(CompetitionTest, WhoeverIsAloneRacesAgainstABot) {
    BackEnd::Riders::Invite(storage);
    const TestClient anna = SignIn();
    // Twelve steps of half a second: after at most 6 seconds of searching the server has to give
    // up looking for a player.
    for (int i = 0; !Search(anna).matchmakingTimedOut; ++i) {
        Pass(0.5);
        ASSERT_LT(i, 12);
    }
    const auto found = Ask<MatchmakeBotChallenge>(anna);
    const auto start = Ask<StartBotChallenge>(anna, {found.botId, 120});
    const BotChallenge& bot = *start.botChallenge;
    ASSERT_GE(bot.numReplays(), 1u);
    // A bot has to look like any other player, so his user can be asked for and each of his
    // replays can be fetched.
    EXPECT_EQ(Ask<GetUser>(anna, {found.opponentUserId}).user.userId, found.opponentUserId);
    for (const std::string& key : bot.blobKeys)
        EXPECT_GT(operations.Answer("getblob", anna.Envelope(R"({"blobKey":")" + key + "\"}"), "", {}).size(),
                  10'000u);

    // A bot's times get better, so the last one is his best, and a tenth of a second less is
    // enough to beat him.
    EXPECT_TRUE(Ride(anna, start.challenge->id, *bot.finishTimes.back() - 0.1));
    Pass(121);
    for (int i = 0; i < 2; ++i) {
        const auto result = Ask<FinishBotChallenge>(anna, {start.challenge->id, found.botId});
        EXPECT_EQ(result.myChallenge.trophiesWonOrLost, 10);
        EXPECT_EQ(result.opponentChallenge.blobKey, bot.blobKeys.back());
        EXPECT_EQ(Trophies(anna), 10);
    }
    // Giving up early costs what was won before.
    const auto next = Ask<MatchmakeBotChallenge>(anna, {.lastPlayedTracks = {found.levelId}});
    // The level just played is named in the request and must not come again at once.
    EXPECT_NE(next.levelId, found.levelId);
    const auto second = Ask<StartBotChallenge>(anna, {next.botId, 120});
    // Finishing right after the start, without a run, is giving up: of the 10 trophies 5 remain.
    Ask<FinishBotChallenge>(anna, {second.challenge->id, next.botId});
    EXPECT_EQ(Trophies(anna), 5);
    EXPECT_FALSE(Ask<GetLevelPack>(anna, {"versus-onboarding"}).levelIds.empty());
}

// Whoever wins in the career does not lead the world yet, and meets others in versus.
TEST_F(CompetitionTest, RidersOfTheServerAreOthersThanThoseOfTheCareer) {
    using namespace BackEnd;
    Riders::Invite(storage);
    const TestClient anna = SignIn();
    // Times are rounded to whole milliseconds, so two that would read the same count as the same.
    std::set<std::pair<std::string, long>> career;  // times in milliseconds, as players read them
    const auto entry = [](const std::string& level, double time) {
        return std::pair(level, std::lround(time * 1000));
    };
    for (const std::string& id : GameData::Levels()) {
        SCOPED_TRACE(id);
        const auto ghosts = GameData::ReadLevel(id).replays;
        for (const auto& ghost : ghosts) career.insert(entry(id, ghost->header.finishTime));
        const auto leaders = Ask<GetLeaderboard>(anna, {.boardId = id, .pageSize = 1}).highscores;
        // The best rider of the server has to be more than half a second ahead of the best one in
        // the career.
        EXPECT_LT(leaders.at(0).time, ghosts.front()->header.finishTime - 0.5);
        const std::vector<double> slowest{ghosts.back()->header.finishTime + 0.3};
        // Somebody has to be near the slowest career rider as well. Asked for a time 0.3 seconds
        // behind him, the server must give one score less than 3 seconds slower than that.
        const auto fifth = Ask<GetHighscoresByTime>(anna, {"slow|" + id, slowest}).scores;
        ASSERT_EQ(fifth.size(), 1u);
        EXPECT_LT(fifth[0].time, slowest[0] + 3);
    }
    const auto find = [&](int64_t bot) {
        return storage.Read([&](Database& database) { return Riders::Find(database, bot); });
    };
    int64_t bot = 1;
    // Bots are numbered from 1 without gaps, and the loop stops at the first number that is
    // missing. Ending above 100 therefore means at least 100 of them.
    for (; const auto opponent = find(bot); ++bot) {
        const auto& times = opponent->challenge.finishTimes;
        EXPECT_TRUE(std::ranges::is_sorted(times, std::greater()));  // he gets better
        for (const auto time : times)
            EXPECT_FALSE(career.contains(entry(opponent->challenge.levelId, *time)));
    }
    EXPECT_GT(bot, 100);
}

TEST_F(CompetitionTest, TheCalendarIsFullAtAnyTime) {
    Engine::Random random(3);
    for (int i = 0; i < 300; ++i) {
        // A random second within about 31 years. The factor is 64 bits wide because the product
        // does not fit an int.
        const int64_t now = 1'700'000'000'000 + random.Int(0, 1'000'000'000) * int64_t{1000};
        int jams = 0, cups = 0, coming = 0, over = 0;
        for (const RaceEvent& event : BackEnd::Calendar::List(now)) {
            EXPECT_EQ(BackEnd::Calendar::Find(event.id, now)->name, event.name);
            EXPECT_FALSE(event.tracks.empty());
            const bool isOpen = BackEnd::Calendar::IsUnderWay(event, now);
            jams += isOpen && event.unlimitedSessions;
            cups += isOpen && !event.unlimitedSessions && !event.parsedEventPrizes.empty();
            coming += event.startDate > now;
            over += event.endDate < now && !event.parsedEventPrizes.empty();
        }
        // Exactly one jam without a limit of sessions and one cup with prizes are open at any
        // moment. At least one event is still to come, and two with prizes are over.
        EXPECT_EQ(jams, 1) << now;
        EXPECT_EQ(cups, 1) << now;
        EXPECT_GE(coming, 1) << now;
        EXPECT_GE(over, 2) << now;
    }
}

// Riders of the server's own would lead for ever with the times of only some of a cup's tracks.
TEST_F(CompetitionTest, EveryCupCanBeWon) {
    using namespace BackEnd;
    Riders::Invite(storage);
    // 156 weeks are three years, and the clock moves on after each week's check.
    for (int week = 0; week < 156; ++week, Pass(7 * 24 * 3600))
        storage.Change([&](Database& database) {
            for (const RaceEvent& event : Calendar::List(Now())) {
                if (event.unlimitedSessions || !Calendar::IsUnderWay(event, Now())) continue;
                Riders::Enter(database, event);
                const auto rows = Board(database, event.GetOverallBoardId()).ListTop(100);
                EXPECT_GT(rows.size(), 3u) << event.id;
                for (const Board::Row& row : rows) {
                    // A track without a time adds 1000 seconds. With times of 40 and 41 the row
                    // must say 81. If the second were missing, the sum would be 1040, and a row
                    // that says 40 would fail.
                    double sum = 0;
                    for (const std::string& board : event.GetAllTrackBoardIds())
                        sum += Board(database, board).FindTime(row.userId).value_or(1000);
                    EXPECT_DOUBLE_EQ(row.time, sum) << event.id;
                }
            }
        });
}

TEST_F(CompetitionTest, SessionsAreUsedUpAndComeBackEveryDay) {
    const TestClient anna = SignIn();
    const auto events = Ask<GetRaceEvents>(anna).raceEvents;
    const auto cup = std::ranges::find_if(events, [&](const RaceEvent& event) {
        return !event.unlimitedSessions && BackEnd::Calendar::IsUnderWay(event, Now());
    });
    ASSERT_NE(cup, events.end());
    const auto enter = [&] {
        return Ask<EnterRaceEvent>(anna, {.eventId = cup->id}).userStats.earnedSessions;
    };
    const auto race = [&](int track) { return Ask<StartEventRace>(anna, {cup->id, track}).canStartRace; };
    // Nobody can start before entering the event.
    EXPECT_FALSE(race(0));
    const int sessions = enter().at(1);
    // Entering again on the same day adds no sessions.
    EXPECT_EQ(enter().at(1), sessions);
    // Leaves two sessions over. If there are 5, this loop uses three, the phone and the tablet
    // take one each below, and the phone's second request uses none, so nothing is left for
    // another.
    for (int i = 2; i < sessions; ++i) EXPECT_TRUE(race(1));
    // Who asks again for one gets it again, also when another device has begun one meanwhile.
    for (const auto& [name, isOpen] :
         {std::pair("phone's", true), {"tablet's", true}, {"phone's", true}, {"another", false}})
        EXPECT_EQ(Ask<StartEventRace>(anna, {cup->id, 1, name}).canStartRace, isOpen) << name;
    EXPECT_FALSE(race(1));
    // Each track has its own sessions, so track 0 is still open.
    EXPECT_TRUE(race(0));
    Pass(24 * 3600);
    // The number counts all sessions earned so far, used ones included, so a new day doubles it.
    EXPECT_EQ(enter().at(1), 2 * sessions);
    EXPECT_TRUE(race(1));
}

TEST_F(CompetitionTest, WhatWasWonInACupWaitsUntilItIsClaimed) {
    const TestClient anna = SignIn(), bo = SignIn();
    const auto cups = [&](const TestClient& player) {
        auto events = Ask<GetRaceEvents>(player).raceEvents;
        std::erase_if(events, [](const RaceEvent& event) { return event.isJamEvent(); });
        return events;
    };
    // Kept in a variable because cup points into it.
    const auto open = cups(anna);
    const auto cup = std::ranges::find_if(
        open, [&](const RaceEvent& event) { return BackEnd::Calendar::IsUnderWay(event, Now()); });
    ASSERT_NE(cup, open.end());
    for (const TestClient& player : {anna, bo}) Ask<EnterRaceEvent>(player, {.eventId = cup->id});
    for (size_t track = 0; track < cup->tracks.size(); ++track) {
        Ask<StartEventRace>(anna, {cup->id, static_cast<int>(track)});
        // The clock has to move on by more than the 40 seconds of the run before it is uploaded.
        Pass(61);
        anna.Upload<SetHighscore>({.boardIds = {cup->GetTrackBoardId(track)}, .time = 40},
                                  MakeRun(40, cup->tracks[track]).Serialize());
    }
    // After sixty days the cup is long over, and it stays in the list only for a player with a
    // prize to claim.
    Pass(60 * 24 * 3600.0);
    const auto isListed = [&](const TestClient& player) {
        return std::ranges::count(cups(player), cup->id, &RaceEvent::id);
    };
    EXPECT_EQ(isListed(anna), 1);
    EXPECT_EQ(isListed(bo), 0) << "who has won nothing";
    // The claim is stored as user data under the id of the event, and from then on the cup is no
    // longer listed for her.
    Ask<SetUserData>(anna, {.fields = {{.id = "RaceEvents+claimedEventPrizes",
                                        .value = "{\"" + std::to_string(cup->id) + "\":{\"rank\":1}}",
                                        .timestamp = Now()}}});
    EXPECT_EQ(isListed(anna), 0);
}

// Each pair of players counts once, whoever reports first and however often.
TEST_F(CompetitionTest, WhatOnePlayerOfATournamentGainsOthersLose) {
    using namespace ZarvoNet::API::Tournament;
    const TestClient players[] = {SignIn(), SignIn(), SignIn()};
    for (const TestClient& player : players) Ask<SignUp>(player, {.tournamentId = "cup"});
    // The players keep asking, 5 seconds apart, until the server has put all three into one game.
    for (int wait = 0; wait < 5; ++wait, Pass(5))
        for (const TestClient& player : players) Ask<AreWeThereYet>(player);
    const auto game = Ask<AreWeThereYet>(players[0]);
    EXPECT_EQ(game.status, AreWeThereYet::Status::InGame);
    ASSERT_EQ(game.players.size(), 3u);

    ReportResults::Request report{.gameId = game.gameId};
    // The third player did not finish, so he loses to both others.
    const std::optional<float> times[] = {40.f, 41.f, std::nullopt};
    for (size_t i = 0; i < 3; ++i) report.results.push_back({players[i].userId, times[i], 100, true});
    // Everybody sends the same full report, some twice, and the second player before the first.
    // None of this may change the ratings.
    for (const size_t i : {1, 0, 1, 2, 2}) Ask<ReportResults>(players[i], report);
    const auto ratings = Ask<ReportResults>(players[0], report).playerRatings;
    const auto changeOf = [&](size_t i) { return ratings.at(players[i].userId).ratingAdjustment; };
    // Each of the three pairs moves 16 points: the first player gains 16 + 16, the second loses 16
    // and gains 16, and the third loses 16 + 16.
    EXPECT_EQ(changeOf(0), 32);
    EXPECT_EQ(changeOf(1), 0);
    EXPECT_EQ(changeOf(2), -32);
    EXPECT_GT(Ask<GetRating>(players[0]).pips, Ask<GetRating>(players[1]).pips);
    EXPECT_EQ(Ask<AreWeThereYet>(players[2]).status, AreWeThereYet::Status::Idle);
}

}  // namespace

// The first player signs in while they come.
TEST_F(CompetitionTest, NobodyWaitsForTheRiders) {
    using Clock = std::chrono::steady_clock;
    const auto began = Clock::now();
    // Needs a thread of its own. Deferred work would not start while the loop below only waits for
    // a limited time, and the loop would not end.
    const auto coming = std::async(std::launch::async, [this] { BackEnd::Riders::Invite(storage); });
    Clock::duration longest{};
    while (coming.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) {
        const auto asked = Clock::now();
        SignIn();
        // Measures real time, not the server's clock, for each sign-in while the riders are being
        // stored.
        longest = std::max(longest, Clock::now() - asked);
    }
    // If the riders held the storage from beginning to end, one sign-in would last nearly the
    // whole time. Staying under half of it means that others get their turn in between.
    EXPECT_LT(longest, (Clock::now() - began) / 2);
}
