/*
 * Plays clients with new accounts, or none, against a whole server in this process, and checks
 * what it refuses them and what it must still grant to everybody else. The requests go through
 * TestClient to one Operations object, which works on a Storage in a temporary folder. Its clock
 * is moved by hand, so limits that depend on time can be tested without waiting, and all requests
 * between two calls of Pass come at the same moment. Many tests come in pairs of a kind: one finds
 * where a limit lies for an address or an account, another shows that a school behind one address
 * stays below it.
 */
#include "engine/core/Log.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Events.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/PlayerData.h"
#include "game/backend/api/Services.h"
#include "game/backend/api/Tracks.h"
#include "game/backend/api/Versus.h"
#include "game/levels/LevelDataFormat.h"
#include "server/Calendar.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Riders.h"
#include "tests/TemporaryFolder.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <functional>

#include <gtest/gtest.h>

using namespace ZarvoNet::API::Qrux;
using namespace ZarvoNet::API::Qrux::Events;
using namespace ZarvoNet::API::Qrux::Versus;
using enum Quorvex::Net::ResponseStatus;

namespace {

// A server, and clients whom it does not know, who say whatever they like.
class StrangerTest : public testing::Test {
protected:
    // From here on time stands still unless a test calls Pass. The date also decides which events
    // FindCup can see.
    StrangerTest() { operations.clock.DriveByHand(Engine::DateTime::FromDate(2026, 5, 6)); }

    // From some address, if it matters.
    TestClient SignIn(const std::string& address = {}) {
        TestClient client(operations);
        client.ownerPassword.clear();
        client.address = address;
        return client.SignIn();
    }
    void Pass(double seconds) { operations.clock.Advance(seconds); }
    int64_t now() { return TestClient(operations).Ask<ZarvoNet::API::GetServerTime>().serverTime; }

    // Gives the first event under way that limits its sessions. The result of the search is used
    // unchecked, so the calendar must have such an event on the fixture's date.
    RaceEvent FindCup() {
        const auto events = BackEnd::Calendar::List(now());
        return *std::ranges::find_if(events, [this](const RaceEvent& event) {
            return !event.unlimitedSessions && BackEnd::Calendar::IsUnderWay(event, now());
        });
    }
    static auto SetTime(const TestClient& player, const std::string& level,
                        const std::vector<std::string>& boards, double time) {
        // The run is made for the same time and level as the claim, so a refusal must come from
        // something else, such as the boards.
        const std::string run = MakeRun(time, level).Serialize();
        return player.Upload<SetHighscore>({.boardIds = boards, .time = time}, run).status;
    }
    static auto Publish(const TestClient& builder, const std::string& name) {
        const PublishLevel::Request request{.name = name, .laps = 1, .environment = "Quarry"};
        return builder.Upload<PublishLevel>(request, LevelDataFormat::Write(LevelData()));
    }
    // Looks for an opponent, and gives his id.
    std::string Search(const TestClient& player) {
        return player.Ask<MatchmakeChallenge>({.initialRequestTime = now()}).opponentUserId;
    }

    // The order matters: operations uses storage, and storage has its file in folder. They are
    // destroyed in reverse, so the folder goes last.
    const TemporaryFolder folder;
    BackEnd::Storage storage{folder.path / "server.sqlite"};
    BackEnd::Operations operations{storage, folder.path};
};

}  // namespace

TEST_F(StrangerTest, ARunCountsForOneTrackAndItsPlaces) {
    const TestClient anna = SignIn();
    const auto& levels = BackEnd::GameData::Levels();
    EXPECT_EQ(SetTime(anna, levels[0], {levels[0], levels[0] + "|SE"}, 40), SUCCESS);
    // Each list breaks the rule in its own way, such as two tracks or two countries for one run.
    // The time of 30 would beat the 40 above, so being slower is no reason for the refusal.
    for (const std::vector<std::string>& boards : {std::vector{levels[0], levels[1]},
                                                   {levels[0] + "|SE", levels[0] + "|NO"},
                                                   {"slow", "slow|" + levels[0]},
                                                   {levels[0], levels[0] + "|XX"},
                                                   {"versus"},
                                                   {"overall"}})
        EXPECT_NE(SetTime(anna, levels[0], boards, 30), SUCCESS) << boards.back();
}

// On an easy track all who hold the throttle ride alike, so a copy cannot be told from a ride.
TEST_F(StrangerTest, ACopyOfTheLeadersRunStandsBelowIt) {
    const TestClient anna = SignIn(), bo = SignIn(), cleo = SignIn();
    const std::string level = BackEnd::GameData::Levels().front();
    EXPECT_EQ(SetTime(bo, level, {level}, 40), SUCCESS);
    Replay copy(bo.Send<GetHighscoreBlob>({level, bo.userId}), 0);
    for (const auto& [rider, claimed] : {std::pair(&anna, 10.0), {&cleo, 39.995}}) {
        // The copy is altered to look a little faster than the 40 of its source. For the claim of
        // 10 the header gets 39.991, so claim and run disagree; for 39.995 both agree.
        copy.header.finishTime = std::max(static_cast<float>(claimed), 39.991f);
        rider->Upload<SetHighscore>({.boardIds = {level}, .time = claimed}, copy.Serialize());
    }
    const auto rows = anna.Ask<GetLeaderboard>({level}).highscores;
    ASSERT_EQ(rows.size(), 3u);
    // Neither gains anything: both copies are listed with the leader's 40, behind him and in the
    // order in which they came.
    for (size_t i = 0; i < rows.size(); ++i) {
        const TestClient& rider = *std::array{&bo, &anna, &cleo}[i];
        EXPECT_EQ(rows[i].user.userId, rider.userId);
        EXPECT_EQ(rows[i].time, 40);
    }
}

// Anybody can see the leader's run and send it as it is, from as many accounts as he likes.
TEST_F(StrangerTest, WhoeverCopiesTheLeaderTakesNobodysPrize) {
    const RaceEvent cup = FindCup();
    const TestClient leader = SignIn(), second = SignIn(), third = SignIn();
    std::vector<TestClient> thieves;
    // All of them share one address, but each has an account of its own, so every copy is an entry
    // of its own on the board.
    for (int i = 0; i < 30; ++i) thieves.push_back(SignIn("192.0.2.1"));
    for (size_t track = 0; track < cup.tracks.size(); ++track) {
        const std::string board = cup.GetTrackBoardId(track);
        for (const auto& [rider, time] : {std::pair(&leader, 40), {&second, 41}, {&third, 42}})
            EXPECT_EQ(SetTime(*rider, cup.tracks[track], {board}, time), SUCCESS);
        const std::string run = leader.Send<GetHighscoreBlob>({board, leader.userId});
        for (const TestClient& thief : thieves)
            EXPECT_EQ(thief.Upload<SetHighscore>({.boardIds = {board}, .time = 40}, run).status, SUCCESS);
    }
    // A copier shares the first place, but the 30 copies do not push the others down: the second
    // rider stays at 2 instead of falling to 32. They do count as players, so the total is 3 + 30
    // = 33.
    for (const auto& [rider, place] :
         {std::pair(&leader, 1), {&thieves.back(), 1}, {&second, 2}, {&third, 3}}) {
        const BoardRank rank = rider->Ask<GetLeaderboardRank>({{cup.GetPrizesBoardId()}}).ranks.at(0);
        EXPECT_EQ(rank.rank, place);
        EXPECT_EQ(rank.totalPlayers, 33);
    }
}

// Also those that were ridden without a connection, or while the server's clock was ahead.
TEST_F(StrangerTest, AnEventTakesTimesForItsTracksWhileItLasts) {
    const TestClient anna = SignIn();
    const RaceEvent cup = FindCup();
    const auto boards = cup.GetAllTrackBoardIds();
    const std::string overall = cup.GetOverallBoardId();
    // Gives the best time on a board, or 0 while nobody has one there.
    const auto timeOn = [&](const std::string& board) {
        const auto rows = anna.Ask<GetLeaderboard>({board}).highscores;
        return rows.empty() ? 0 : rows[0].time;
    };
    const std::string other = BackEnd::GameData::Levels().back();
    // The board's name is put together like that of a track of the event, but with a level that is
    // not expected to be among them.
    EXPECT_NE(SetTime(anna, other, {"event" + std::to_string(cup.id) + '|' + other}, 40), SUCCESS);
    for (size_t track = 0; track < boards.size(); ++track) {
        // The overall time cannot be sent; the server adds it up. It stays 0 until the last track
        // is ridden, which is why it is checked before each track's time is sent.
        EXPECT_NE(SetTime(anna, cup.tracks[track], {overall}, 40), SUCCESS);
        EXPECT_EQ(timeOn(overall), 0);
        EXPECT_EQ(SetTime(anna, cup.tracks[track], {boards[track], boards[track] + "|SE"}, 40), SUCCESS);
    }
    // With four tracks, for example, this would be 160. The country's board gets its own sum from
    // the times sent with the suffix.
    EXPECT_FLOAT_EQ(timeOn(overall), 40.f * std::ssize(boards));
    EXPECT_FLOAT_EQ(timeOn(overall + "|SE"), 40.f * std::ssize(boards));
    Pass(7 * 24 * 3600);
    // The 39 would be an improvement, so only the end of the event can be the reason to refuse it.
    EXPECT_NE(SetTime(anna, cup.tracks[0], {boards[0]}, 39), SUCCESS);
}

// They could win as often as they like.
TEST_F(StrangerTest, TheSameTwoDoNotMeetAgainSoSoon) {
    const TestClient anna = SignIn(), bo = SignIn(), cleo = SignIn();
    const auto match = BeginMatch(anna, bo);
    bo.Ask<FinishChallenge>({match.opponentChallenge->id, match.challenge->id});
    anna.Ask<FinishChallenge>({match.challenge->id, match.opponentChallenge->id});
    Search(anna);
    // Anna is already waiting, yet Bo is not given her and has to wait as well. Cleo, who has met
    // neither, finds one of them at once, which shows that they really were searching.
    EXPECT_EQ(Search(bo), "");
    EXPECT_NE(Search(cleo), "");
    Pass(700);
    Search(anna);
    EXPECT_EQ(Search(bo), anna.userId);
}

TEST_F(StrangerTest, NobodyRidesManyMatchesAtOnce) {
    // The bots must exist before anybody can start a match against one by its number.
    BackEnd::Riders::Invite(storage);
    const TestClient anna = SignIn();
    int started = 0;
    for (int64_t bot = 1; bot <= 20; ++bot)
        started += anna.Ask<StartBotChallenge>({.botId = bot}).challenge.has_value();
    // Of 20 attempts the first three succeed. As none of these matches is finished, they also
    // stand in the way of a search for a human opponent, until enough time has passed.
    EXPECT_EQ(started, 3);
    EXPECT_EQ(anna.Ask<MatchmakeChallenge>().status, USER_MESSAGE);
    Pass(121);
    EXPECT_EQ(anna.Ask<StartBotChallenge>({.botId = 20}).status, SUCCESS);
}

// He has a new account for each search, and never starts.
TEST_F(StrangerTest, WhoeverLeavesOthersAgainAndAgainRacesAgainstBots) {
    const std::string network = "192.0.2.1", other = "192.0.2.2";
    // Four ways to leave: to cancel before the start, to cancel after it, to search for somebody
    // else, and to do nothing at all.
    const std::function<void(const TestClient&, const TestClient&)> waysToLeave[] = {
        [](const TestClient& coward, const TestClient&) { coward.Ask<CancelChallenge>(); },
        [](const TestClient& coward, const TestClient& victim) {
            coward.Ask<StartChallenge>({victim.userId});
            coward.Ask<CancelChallenge>();
        },
        [](const TestClient& coward, const TestClient&) { coward.Ask<MatchmakeChallenge>(); },  // anew
        [](const TestClient&, const TestClient&) {}};
    for (const auto& leave : waysToLeave) {
        std::vector<std::pair<TestClient, TestClient>> left;
        for (int i = 0; i < 60; ++i) {
            const TestClient victim = SignIn("198.51.100." + std::to_string(i)), coward = SignIn(network);
            EXPECT_EQ(Search(victim), "");
            if (Search(coward) == victim.userId) {
                leave(coward, victim);
                left.emplace_back(victim, coward);
            } else {
                // Without this the victim would go on waiting, and a later search could find him
                // instead of the one it is meant for.
                victim.Ask<CancelChallenge>();
            }
        }
        // The clock has not moved during the 60 rounds, so nothing is forgotten in between. The
        // first 40 matches are granted, and the network gets no more, although each account is
        // new.
        EXPECT_EQ(left.size(), 40u);
        // They wait for him, but not for long, and are no deserters.
        for (const double seconds : {6.5, 6.5, 0.0}) {
            for (const auto& [victim, coward] : left) {
                const auto answer = victim.Ask<StartChallenge>({coward.userId});
                EXPECT_FALSE(answer.challenge);
                // The victims ask after 0, 6.5 and 13 seconds. The first two times they may still
                // be told to wait; the last time the match must be canceled.
                EXPECT_TRUE(answer.canceled || seconds > 0);
            }
            Pass(seconds);
        }
        // These two share an address as well, but not the one that others were left from, so they
        // are matched at once.
        const TestClient anna = SignIn(other), bo = SignIn(other);
        Search(anna);
        EXPECT_EQ(Search(bo), anna.userId);
        // After a while he is believed again.
        Pass(120);
        Search(anna);
        EXPECT_EQ(Search(SignIn(network)), anna.userId);
        // Lets the server forget this round, as the next way to leave has to reach the same 40.
        Pass(3600);
    }
}

// He starts, so that he is no deserter, and stays at the gate.
TEST_F(StrangerTest, WhoeverLetsOthersRideAloneAgainAndAgainRacesAgainstBots) {
    int alone = 0;
    for (int i = 0; i < 60; ++i) alone += BeginMatch(SignIn("192.0.2.1"), SignIn()).isReady();
    // The same number as for those who leave, though here each match did begin and only the ride
    // is missing.
    EXPECT_EQ(alone, 40);
    Pass(10);  // nobody searches any more
    // Those who ride find others as often as they like.
    for (int lesson = 0; lesson < 2; ++lesson) {
        std::vector<std::pair<TestClient, Challenge>> racers;
        for (int i = 0; i < 30; ++i) {
            const TestClient pupil = SignIn("192.0.2.2");
            racers.emplace_back(pupil, *BeginMatch(pupil, SignIn()).challenge);
        }
        // The runs last 40 seconds, so the clock must move on by more than that before they are
        // sent.
        Pass(41);
        for (const auto& [pupil, match] : racers) {
            const std::string run = MakeRun(40, match.levelId).Serialize();
            EXPECT_TRUE(
                pupil.Upload<UpdateChallenge>({.challengeId = match.id, .time = 40}, run).improvedScore);
        }
    }
}

// All of them have one address and search at once. Each asks every half second, as the game does.
TEST_F(StrangerTest, ASchoolsPlayersFindEachOther) {
    struct Pupil {
        TestClient client;
        std::string opponentId;
        bool isRacing = false;
    };
    std::vector<Pupil> pupils;
    for (int i = 0; i < 30; ++i) pupils.push_back({SignIn("192.0.2.1")});
    const int64_t began = now();
    // The 16 steps of half a second give them 8 seconds. A pupil first asks until he has an
    // opponent, then asks to start until both are ready, so a pair needs several steps.
    for (int step = 0; step < 16; ++step) {
        for (Pupil& pupil : pupils) {
            if (pupil.isRacing) continue;
            if (pupil.opponentId.empty())
                pupil.opponentId =
                    pupil.client.Ask<MatchmakeChallenge>({.initialRequestTime = began}).opponentUserId;
            else
                pupil.isRacing = pupil.client.Ask<StartChallenge>({pupil.opponentId}).isReady();
        }
        Pass(0.5);
    }
    EXPECT_EQ(std::ranges::count(pupils, true, &Pupil::isRacing), 30);
}

TEST_F(StrangerTest, TheWorldsAttemptsStayBelievable) {
    const TestClient anna = SignIn();
    const std::string level = BackEnd::GameData::Levels().front();
    const auto attempts = [&](int64_t claimed) {
        anna.Ask<UpdateLevelProgress>({level, std::nullopt, claimed});
        return anna.Ask<GetPublishedLevelsFromIds>({{level}}).levels.at(level).globalAttempts;
    };
    EXPECT_EQ(attempts(400), 400);
    // A negative claim must not lower the count for the world, and a huge one raises it by no more
    // than is plausible.
    EXPECT_EQ(attempts(-300), 400);
    EXPECT_LT(attempts(1'000'000), 20'000);
}

// So that whoever runs the server can look up why a time does not count.
TEST_F(StrangerTest, TheLogTellsWhatWasRefused) {
    std::vector<std::string> log;
    Engine::Log::SetCallback([&](const Engine::Log::Entry& entry) { log.push_back(entry.message); });
    const TestClient anna = SignIn("192.0.2.1");
    anna.Ask<ZarvoNet::API::UpdateUser>({"Anna"});
    const std::string level = BackEnd::GameData::Levels().front();
    anna.Upload<SetHighscore>({.boardIds = {level}, .time = 40}, "no run");
    // Signing in and choosing a name leave no lines, so the one line is about the bad run.
    ASSERT_EQ(log.size(), 1u);
    EXPECT_TRUE(log[0].starts_with("Refused qrux/sethighscore to Anna: The run ")) << log[0];
    TestClient thief = anna;
    thief.password = "a guess";
    thief.address = "192.0.2.2";
    // He knows Anna's id but not her password, so the log must name his address and not her.
    for (int i = 0; i < 500; ++i) thief.Ask<SetHighscore>();
    // What is wrong with a file has no lines of its own.
    const TestClient vandal = SignIn(thief.address);
    for (int i = 0; i < 100; ++i)
        vandal.Send<PublishLevel>({{.uploaded = true}, "Track", 1, "Quarry"}, {{"level", "no track"}});
    // The last line is still about the thief, so the vandal's 100 bad files, sent later from the
    // same address, added none. Together there were 601 refusals, but fewer than 300 lines.
    EXPECT_TRUE(log.back().starts_with("Refused qrux/sethighscore to 192.0.2.2: ")) << log.back();
    EXPECT_EQ(log.back().find(thief.password), std::string::npos);
    EXPECT_LT(log.size(), 300u);
    Engine::Log::SetCallback({});
}

// What each network sends is bounded, and nobody's reports push out those of others.
TEST_F(StrangerTest, NobodyFillsTheDisk) {
    const auto report = [&](const std::string& address, size_t bytes) {
        const TestClient nobody(operations);
        return StatusOf(
            operations.Answer(std::string(ReportBug::servletPath),
                              nobody.Envelope(R"({"summary":")" + address + R"(","uploaded":true})"), "",
                              {{"log.txt", std::string(bytes, 'x')}}, {.address = address}));
    };
    const auto countReports = [&] {
        return std::distance(std::filesystem::directory_iterator(folder.path / "reports"), {});
    };
    EXPECT_EQ(report("192.0.2.1", 10), SUCCESS);
    // Makes the first report older than the others, so it would be the first to go if age alone
    // decided.
    Pass(1);
    for (int i = 0; i < 510; ++i) ASSERT_EQ(report("2001:db8::" + std::to_string(i), 10), SUCCESS);
    EXPECT_EQ(countReports(), 500);
    const auto names = std::filesystem::directory_iterator(folder.path / "reports");
    EXPECT_EQ(std::ranges::count_if(names,
                                    [](const auto& entry) {
                                        return std::filesystem::file_size(entry.path() / "report.txt") == 10;
                                    }),
              1);

    BackEnd::Allowances allowances({1e9, 2e8});
    // Counts the successful calls and also serves as the time, so hardly any time passes while the
    // allowance is used up. The bound of 100 ends the loop if the allowance never runs out.
    int64_t hour = 0;
    while (allowances.Take({{}, "2001:db8::1"}, 1e8, hour)) ASSERT_LT(hour++, 100);
    // Addresses that share their first four groups draw on one allowance. The next one differs in
    // the fourth group and has its own.
    EXPECT_FALSE(allowances.Take({{}, "2001:db8::2"}, 1e8, hour));
    EXPECT_TRUE(allowances.Take({{}, "2001:db8:0:1::1"}, 1e8, hour));
    EXPECT_TRUE(allowances.Take({{}, "2001:db8::1"}, 1e8, hour + 3'600'000));
}

// Whatever a request brings, nobody looks at it before he may ask.
TEST_F(StrangerTest, FirstItIsAskedWhoComes) {
    const TestClient nobody(operations);
    const std::vector<ZarvoNet::ZNFile> files{{"level", "no track"}, {"blob", "no run"}};
    const std::string board = BackEnd::GameData::Levels().front();
    // The files are bad as well, so any other status would mean that they were looked at before
    // the sender was.
    EXPECT_EQ(StatusOf(nobody.Send<SetHighscore>({.boardIds = {board}, .time = 9}, files)),
              INVALID_CREDENTIALS);
    EXPECT_EQ(StatusOf(nobody.Send<PublishLevel>({}, files)), INVALID_CREDENTIALS);
}

// A school has one address.
TEST_F(StrangerTest, WhatIsRefusedTakesNothingFromOthers) {
    const std::string school = "192.0.2.1";
    TestClient vandal(operations);
    vandal.address = school;
    const std::vector<ZarvoNet::ZNFile> files{{"blob", std::string(16 << 20, 'x')}};
    // This sends 80 times 16 MiB, or 1280 MiB, from the school's address. As none of it is
    // accepted, it must not count against the pupil who signs in next.
    for (int i = 0; i < 80; ++i) EXPECT_NE(StatusOf(vandal.Send<SetHighscore>({}, files)), SUCCESS);
    const TestClient other = SignIn(school);
    EXPECT_FALSE(other.userId.empty());
    EXPECT_EQ(other.Ask<SetUserData>({{{"A+a", "1", false, 1}}}).status, SUCCESS);
}

// Anybody can make as many accounts as he likes. They have no more room than a school.
TEST_F(StrangerTest, ManyAccountsHaveNoMoreRoomThanASchool) {
    const std::string guest = "192.0.2.1";
    int published = 0;
    for (int i = 0; i < 200; ++i)
        published += Publish(SignIn(guest), "Track " + std::to_string(i)).status == SUCCESS;
    // Each account publishes a single track, so the limit that is reached belongs to the address.
    EXPECT_EQ(published, 100);
    const PublishLevel::Request request{{.uploaded = true}, "Track", 1, "Quarry"};
    const std::string refusal =
        SignIn(guest).Send<PublishLevel>(request, {{"level", LevelDataFormat::Write(LevelData())}});
    // The refusal also has to tell when it is worth trying again.
    EXPECT_NE(refusal.find("in 2 minutes"), refusal.npos) << refusal;
}

// They are new, ride alike, and do everything in the same minutes. One of them means no good.
TEST_F(StrangerTest, ASchoolIsRefusedNothing) {
    const std::string school = "192.0.2.1", level = BackEnd::GameData::Levels().front();
    std::vector<TestClient> pupils;
    for (int i = 0; i < 30; ++i) {
        const TestClient& pupil = pupils.emplace_back(SignIn(school));
        EXPECT_EQ(SetTime(pupil, level, {level}, 40), SUCCESS);
        for (int track = 0; track < 3; ++track) {
            const std::string name = "Hills " + std::to_string(3 * i + track);
            // The 90 tracks stay just below the 100 that one address may publish. The names run
            // from Hills 0 to Hills 89, so none comes twice.
            EXPECT_EQ(Publish(pupil, name).status, SUCCESS);
            const UploadLevelDraft::Request draft{.name = name, .environment = "Quarry"};
            EXPECT_EQ(pupil.Upload<UploadLevelDraft>(draft, std::string(1000, 'x')).status, SUCCESS);
        }
    }
    int left = 0;
    for (int i = 0; i < 20; ++i) {
        const TestClient victim = SignIn("198.51.100." + std::to_string(i));
        Search(victim);
        left += Search(pupils[0]) == victim.userId;
        pupils[0].Ask<CancelChallenge>();
        victim.Ask<CancelChallenge>();
    }
    // One account is believed far less often than a whole address: 6 times instead of 40. The next
    // searches show that only this pupil is held back, since another from the same school finds
    // the one who waits.
    EXPECT_EQ(left, 6);
    Search(pupils[1]);
    EXPECT_EQ(Search(pupils[0]), "");
    EXPECT_EQ(Search(pupils[2]), pupils[1].userId);
    // What is deleted makes room.
    for (int i = 0; i < 20; ++i) {
        // With the 90 tracks from above these would make 110, so the later ones succeed only
        // because each deletion gives its room back.
        const auto answer = Publish(pupils[3], "Again");
        EXPECT_EQ(answer.status, SUCCESS);
        pupils[3].Ask<DeletePublishedLevel>({answer.levelId});
    }
}
