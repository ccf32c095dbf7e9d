/*
 * Plays what one player does against a server in the same process, and checks that he keeps it
 * when the power fails or an answer is lost. Recorder copies the folder of the world while an act
 * is played, and each copy is started again as a new Game. FindFaults then compares what he had
 * seen, what he has now and what he has in the end. The acts build on each other, so the fixture
 * first plays those before the tried one. The last test has no account, and compares with the ends
 * of frames instead.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "game/account/LoginPopup.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Events.h"
#include "game/backend/records/Stats.h"
#include "game/career/CareerMode.h"
#include "game/career/CareerRaces.h"
#include "game/career/EndRaceMenu.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/StoreManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Career.h"
#include "game/economy/records/Equipment.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/economy/records/PlayerProgression.h"
#include "game/economy/records/StoreInfo.h"
#include "game/economy/records/Versus.h"
#include "game/events/EventMode.h"
#include "game/events/EventSession.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/DraftManager.h"
#include "game/levels/LevelManager.h"
#include "game/menus/LoadingScreen.h"
#include "game/menus/Popup.h"
#include "game/missions/MissionManager.h"
#include "game/missions/Missions.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/shell/Upkeep.h"
#include "game/simulation/HighscoreManager.h"
#include "game/versus/VersusMatchmaker.h"
#include "game/versus/VersusOutcome.h"
#include "server/Leagues.h"
#include "server/Riders.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/ServerInside.h"
#include "tests/server/TestClient.h"

#include <algorithm>
#include <deque>
#include <map>
#include <set>

using namespace Engine;
using namespace ZarvoNet::Qrux::UserData;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;

namespace fs = std::filesystem;
namespace Highscores = ZarvoNet::HighscoreManager;

namespace {

constexpr const char* boards[] = {"zone1-01", "zone1-02"};
constexpr const char* track = "Hills";
constexpr size_t eventTrack = 1;

// --- What the player has

struct Belongings {
    std::string account;
    std::map<std::string, int64_t> counters;
    std::set<std::string> wins;
    std::map<std::string, float> times;  // by board
    // Holds a name as often as there are drafts of it, so that a doubled draft shows.
    std::multiset<std::string> drafts;
    std::set<std::string> bags;

    static Belongings Look();
    // A missing counter counts as zero, so one that is above zero now but missing in the end is a
    // fault.
    int64_t CountOf(const std::string& name) const {
        const auto found = counters.find(name);
        return found == counters.end() ? 0 : found->second;
    }
};

Belongings Belongings::Look() {
    Belongings found;
    const Wallet& wallet = Service<Wallet>();
    // Before everything is loaded the result is empty. As what he has seen it asks for nothing,
    // but as what he has now it fails wherever he had seen something.
    if (!wallet.isLoaded() || !UserDataManager::didLoadAll()) return found;
    if (const auto& credential = Service<GlobalSettings>().credential) found.account = credential->userId;
    const auto count = [&](const std::string& name, const Wallet::Currency& counter) {
        found.counters[name + " earned"] = counter.earned;
        found.counters[name + " bought"] = counter.bought;
        found.counters[name + " spent"] = counter.spent;
    };
    count("brass", wallet.soft);
    count("octane", wallet.hard);
    for (const auto& [id, item] : wallet.items) count(id, item);
    for (const auto& zone : UserDataManager::Get<Career>().data.zones)
        for (size_t i = 0; i < zone.trackProgressByIndex.size(); ++i)
            if (zone.trackProgressByIndex[i].won)
                found.wins.insert(std::to_string(zone.zoneNumber) + '-' + std::to_string(i + 1));
    for (const char* board : boards) {
        const auto best = Highscores::LoadLocalHighscore(board);
        if (best.isResolved()) found.times[board] = best.value().highscore.time;
    }
    for (const auto& draft : Service<DraftManager>().manifest())
        if (!draft->isDeleted) found.drafts.insert(draft->name);
    const LootBoxInfo& bags = UserDataManager::Get<LootBoxInfo>().data;
    for (const auto* bag : {&bags.currentLootBox, &bags.temporaryLootBox})
        if (*bag) found.bags.insert((*bag)->id);
    for (const auto& bag : bags.furtherLootBoxes) found.bags.insert(bag.id);
    return found;
}

// What is missing of what the player has seen, what he has more often than he would have in the end, and what
// waits for ever. Empty if all is well.
std::string FindFaults(const Belongings& seen, const Belongings& now, const Belongings& last) {
    // Some checks below read the running game and not now, so the Game that now was taken from
    // must still be alive and unchanged.
    std::string faults;
    const auto expect = [&](bool isRight, const std::string& fault) {
        if (!isRight) faults += fault + ". ";
    };
    expect(seen.account.empty() || now.account == seen.account, "He is not signed in");
    // Nothing may fall below what he saw, and in the next loop nothing may exceed the end. If he
    // saw 100 brass earned and has 150 in the end, 120 is right, 90 is a loss and 200 is too much.
    for (const auto& [name, count] : seen.counters)
        expect(now.CountOf(name) >= count,
               std::to_string(now.CountOf(name)) + " of " + std::to_string(count) + " " + name);
    for (const auto& [name, count] : now.counters)
        expect(count <= last.CountOf(name),
               std::to_string(count) + " for " + std::to_string(last.CountOf(name)) + " " + name);
    for (const std::string& win : seen.wins) expect(now.wins.contains(win), "No win on " + win);
    for (const auto& [board, time] : seen.times) {
        const auto found = now.times.find(board);
        // A lower time is better, so 35 may stand where he saw 40, but not the other way round.
        expect(found != now.times.end() && found->second <= time, "No time on " + std::string(board));
    }
    for (const char* board : boards)
        expect(now.account.empty() || !Highscores::HasUnsyncedScore(board),
               "The server never gets his time on " + std::string(board));
    for (const std::string& draft : seen.drafts) expect(now.drafts.contains(draft), "No " + draft);
    for (const auto& draft : Service<DraftManager>().manifest()) {
        expect(now.drafts.count(draft->name) <= std::max<size_t>(last.drafts.count(draft->name), 1),
               draft->name + " twice");
        expect(now.account.empty() || !draft->hasUnsentEdits, "The server never gets " + draft->name);
    }
    expect(now.account.empty() || Service<Wallet>().deeds.empty(), "The server never counts his deeds");
    // The wallet and the level both hold these points, so a failure that let only one of them
    // reach the disk would show here.
    const auto experience = static_cast<int64_t>(UserDataManager::Get<PlayerProgression>().data.totalXp());
    expect(now.CountOf("experience earned") == experience,
           std::to_string(experience) + " points on his level");
    // A bag may be gone if the wallet has the deed that carries its id.
    for (const std::string& bag : seen.bags)
        expect(now.bags.contains(bag) || Service<Wallet>().WasDone("gear_bag_" + bag), "No bag " + bag);
    return faults;
}

// --- The evening

/// The game and the server, with the files of a folder. Nobody looks at a menu.
class Game {
public:
    // The comma sets the clock by hand before the server is made, and hands the 3 to the server.
    // This works because application is declared before server, and so is also destroyed after it.
    Game(const fs::path& world, const DateTime& now)
        : application({.dataFolder = world / "player"}),
          server((application.clock.DriveByHand(now), 3), world) {
        application.preferences.SetInt("AgreedToTOS", 1);
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        SceneObject::Create("EntryPoint").Add<EntryPoint>().opensMenus = false;
        RunUntil([] { return FindInScenes<Upkeep>(); }, 30);
    }

    /// Repeats what the player wants to do until it has worked.
    void Insist(const std::function<Promise<>()>& action) {
        // A rejected promise and one that is still pending when patience runs out both lead to
        // another try, so an action must bear being repeated, even beside its first run. After
        // five tries the test has failed, but it goes on.
        for (int i = 0; i < 5; ++i) {
            const Promise<> done = action();
            RunUntil([&] { return !done.isPending(); }, patience);
            if (done.isResolved()) return;
            while (Popup<>::current()) Popup<>::current()->object().RemoveNow();
        }
        ADD_FAILURE() << "It does not work";
    }

    /// Lets everything that is under way come to its end, and looks what the player has then.
    Belongings Settle() {
        // Time passes first, so that what is under way can finish. The manifest is fetched after
        // that, because FindFaults looks at the drafts.
        server.Pass(330, 0.5);
        if (Service<GlobalSettings>().isLoggedIn())
            Insist([&] { return DraftManager::GetManifest(application.helper()).Then([](const auto&) {}); });
        return Belongings::Look();
    }

    /// Another one after each change of the server.
    int serverVersion() {
        // In SQLite this number changes when another connection commits, not when the asking one
        // does. It is only good for a comparison with an earlier reading on the same connection.
        return server.storage.Read(
            [](BackEnd::Database& database) { return *database.Find<int>("PRAGMA data_version"); });
    }

    Application application;
    ServerInside server;
};

void Race(Game& game, int track) {
    game.Insist([=] { return CareerManager::StartRace(1, track); });
    Keys::Press(Key::Up);
    RunUntil(CurrentMenu<EndRaceMenu>, patience);
    Keys::Release(Key::Up);
}

void Win(Game& game) {
    Race(game, 1);
}

void SignIn(Game& game) {
    for (int i = 0; i < 5 && !Service<GlobalSettings>().isLoggedIn(); ++i) {
        const Ref login(LoginPopup::Open()->Init(true));
        login->SignInAsGuest();
        // Either the popup goes away or its error screen comes up. What is left of it is removed,
        // and the loop then asks again whether he is signed in.
        RunUntil([&] { return !login || login->errorScreen->isActive(); }, patience);
        if (login) login->object().RemoveNow();
    }
    game.application.RunFor(3);
}

void OpenBag(Game& game) {
    if (!UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox)
        LootBoxManager::ReceiveTemporaryLootBox(*LootBoxManager::ReceiveNewSpecificLootBox("bag_common_t1"));
    // Recorder takes as seen what was there about half a second ago, so after a whole second the
    // bag counts as his before it is opened.
    game.application.RunFor(1);
    EXPECT_TRUE(LootBoxManager::OpenTemporaryBox());
}

void ClaimGoal(Game& game) {
    auto& goals = UserDataManager::Get<Missions>().data.dailyGoals;
    if (goals.empty()) MissionManager::RefreshDailyGoals();
    // When the act is played again, a goal that was claimed already is claimed once more. A second
    // payment would then exceed the end in FindFaults.
    goals.front().isCompleted = true;
    game.application.RunFor(1);
    MissionManager::ClaimReward(goals.front().key());
    EXPECT_TRUE(goals.front().hasClaimedReward);
}

void Buy(Game&) {
    StoreManager::UpdateStoreOffers();
    // A copy, so that affordable stays valid whatever TakeOffer does to the list.
    const auto offers = UserDataManager::Get<StoreInfo>().data.currentStoreOffers;
    const auto affordable = std::ranges::find_if(offers, [](const auto& offer) {
        return !offer.price.isZero() && Service<Wallet>().CanAfford(offer.price);
    });
    ASSERT_NE(affordable, offers.end());
    EXPECT_TRUE(StoreManager::TakeOffer(*affordable));
}

void Draw(Game& game) {
    DraftManager& drafts = Service<DraftManager>();
    Component& helper = game.application.helper();
    game.Insist([&] { return drafts.Clone(helper, LevelManager::GetCachedLevelMeta("zone1-01"), track); });
    game.application.RunFor(2);
    const auto draft = drafts.manifest().front();
    const auto level = drafts.Load(draft);
    RunUntil([&] { return !level.isPending(); });
    draft->modified = game.application.clock.utcNow().ToLocal();
    drafts.Save(draft, level.value());
}

void Publish(Game& game) {
    DraftManager& drafts = Service<DraftManager>();
    const auto draft = drafts.manifest().front();
    game.Insist([&] {
        return drafts.Load(draft).Then([&, draft](const LevelData& level) {
            return DraftManager::Publish(game.application.helper(), draft, level, track, 1);
        });
    });
    const auto published = game.server.storage.Read([](BackEnd::Database& database) {
        return *database.Find<int>("SELECT count(*) FROM levels WHERE name = ?", track);
    });
    // Insist may ask more than once, and the act is played again after a failure, yet there must
    // be exactly one level of this name.
    EXPECT_EQ(published, 1);
}

void SetTimes(Game& game) {
    // The second time is the better one. The frames after each give it a chance to reach the
    // server before the next, and run lives until they are over.
    for (const double time : {40.0, 35.0}) {
        const Replay run = MakeRun(time, boards[1]);
        Highscores::AddHighscore({.highscore = {{static_cast<float>(time)}, boards[1]}}, &run);
        game.application.RunFor(10);
    }
}

// The event that is under way, which the player enters.
std::shared_ptr<RaceEvent> EnterEvent(Game& game) {
    using namespace ZarvoNet::API::Qrux::Events;
    Component& helper = game.application.helper();
    const auto event = std::make_shared<RaceEvent>();
    game.Insist([&] {
        return GetRaceEvents::SendRequest(helper, {}).Then([&](const GetRaceEvents::Response& answer) {
            *event = *std::ranges::find_if(answer.raceEvents, [](const RaceEvent& listed) {
                // There has to be an event with limited sessions that is active by the server's
                // time, which the date of the fixture provides.
                return !listed.unlimitedSessions && listed.IsActive(Utils::TimeUtil::serverTime());
            });
        });
    });
    game.Insist([&] {
        // The answer brings the player's sessions, which UseSession reads from the event.
        return EnterRaceEvent::SendRequest(helper, {.eventId = event->id})
            .Then([&](const EnterRaceEvent::Response& answer) { event->userStats = answer.userStats; });
    });
    return event;
}

// The player races, which costs one of the sessions that he was shown, however often the game has to ask.
void UseSession(Game& game, const RaceEvent& event, const std::function<void()>& race) {
    const int shown = EventSession::Count(event, eventTrack);
    const int earned = event.userStats.earnedSessions[eventTrack];
    race();
    const int used = game.server.storage.Read([](BackEnd::Database& database) {
        return database.Find<int>("SELECT total(used) FROM eventRaces").value_or(0);
    });
    // With 3 earned and none used he is shown 3. Afterwards 1 is used, and 3 - 1 equals 3 - 1. Had
    // a repeated request used up a second one, 3 - 2 would leave 1 where 2 are due.
    EXPECT_EQ(earned - used, shown - 1);
}

void RaceInEvent(Game& game) {
    const auto race = [] {
        auto* mode = FindInScenes<EventMode>();
        return mode && mode->gameCore.isLoaded ? mode : nullptr;
    };
    EventMode::Entry entry{.raceEvent = EnterEvent(game), .trackIndex = eventTrack};
    entry.levelMeta = LevelManager::GetCachedLevelMeta(entry.raceEvent->tracks[eventTrack]);
    UseSession(game, *entry.raceEvent, [&] {
        // A popup ends the wait just as a loaded race does. It is removed and the start is tried
        // again, while UseSession checks that all tries together cost one session.
        for (int i = 0; i < 5 && !race(); ++i) {
            EventMode::StartRace(entry);
            RunUntil([&] { return Popup<>::current() || race(); }, patience);
            while (Popup<>::current()) Popup<>::current()->object().RemoveNow();
        }
    });
    // The loading screen has to be gone before Up is pressed. The time left at the end shows that
    // the session is really running.
    RunUntil([] { return !Service<LoadingScreen>().object().isActive(); }, patience);
    Keys::Press(Key::Up);
    game.application.RunFor(2);
    Keys::Release(Key::Up);
    EXPECT_LT(race()->timeLeft(), entry.raceEvent->sessionSeconds);
}

// He asks for a session that he may have got already, and begins it.
void TakeSession(Game& game) {
    const auto event = EnterEvent(game);
    UseSession(game, *event, [&] {
        game.Insist([&] {
            return EventSession::Take(game.application.helper(), *event, eventTrack).Then([](const auto&) {});
        });
    });
}

// As the button of the main menu does.
void FollowMatch(Game& game) {
    auto& record = UserDataManager::Get<Versus>().data;
    game.Insist([&] { return Versus::FetchChallenges(game.application.helper()); });
    if (!record.currentChallengeId.empty()) {
        VersusMatch& match = VersusMatch::FromRecord(SceneObject::Create("Match"));
        match.isAway = true;
        const auto played = match.Play();
        // Time is passed by hand, at most 40 times 10, until the match is decided. A resolved
        // promise is booked, anything else is dropped.
        for (int i = 0; i < 40 && played.isPending(); ++i) game.server.Pass(10, 0.25);
        EXPECT_FALSE(played.isPending());
        played.isResolved() ? static_cast<void>(VersusOutcome::Book(match)) : VersusOutcome::Drop(match);
        match.object().RemoveNow();
    }
    // Reads the credential without a check, so he must be signed in by now. The trophies in his
    // record must be those of the server, whether the match was booked, dropped or not there at
    // all.
    const std::string& player = Service<GlobalSettings>().credential->userId;
    EXPECT_EQ(record.trophies, game.server.storage.Read([&](BackEnd::Database& database) {
        return BackEnd::Leagues::Find(database, player).trophies;
    }));
}

VersusMode& BeginMatch(Game& game) {
    BackEnd::Riders::Invite(game.server.storage);
    const auto race = [] {
        auto* mode = FindInScenes<VersusMode>();
        return mode && mode->match && mode->gameCore.isLoaded ? mode : nullptr;
    };
    for (int i = 0; i < 5 && !race(); ++i) {
        VersusMatchmaker::Matchmake();
        for (double passed = 0; passed < patience && !Popup<>::current() && !race(); ++passed)
            game.server.Pass(1, 0.25);
        while (Popup<>::current()) Popup<>::current()->object().RemoveNow();
    }
    return *race();
}

// Nobody can come back to the first match. Until it counts he begins it anew, and then he has its bag.
void CheckLesson(Game&) {
    const bool counts = UserDataManager::Get<Stats>().data.isVersusTutorialCompleted();
    EXPECT_TRUE(!counts || UserDataManager::Get<LootBoxInfo>().data.temporaryLootBox);
}

void RideLesson(Game& game) {
    const Stats& stats = UserDataManager::Get<Stats>().data;
    // C++17 runs BeginMatch before it reads the argument, so currentLevelId belongs to the match
    // that has just begun.
    BeginMatch(game).match->TakeRun(MakeRun(5, UserDataManager::Get<Versus>().data.currentLevelId));
    for (int i = 0; i < 20 && !stats.isVersusTutorialCompleted(); ++i) game.server.Pass(5, 0.25);
    EXPECT_TRUE(stats.isVersusTutorialCompleted());
    CheckLesson(game);
}

void RaceInVersus(Game& game) {
    VersusMode& race = BeginMatch(game);
    race.match->TakeRun(MakeRun(15, race.match->challenge.levelId));
    game.application.RunFor(5);
    // Without the mode the match lives on in the records, from which FollowMatch takes it up, as
    // it does after a power failure.
    race.object().RemoveNow();
    FollowMatch(game);
}

struct Act {
    const char* name;
    void (*play)(Game&);
    void (*playAgain)(Game&) = [](Game&) {};  // what the player does when the game has ended in the middle
};
// The order is part of the set-up: Publish takes the draft that Draw has left, and FollowMatch
// needs the account of SignIn. Where no second function is given the player does nothing after the
// failure, and Settle alone has to put things right.
const Act acts[] = {{"Wins", Win},
                    {"SignsIn", SignIn, SignIn},
                    {"OpensABag", OpenBag},
                    {"ClaimsAGoal", ClaimGoal, ClaimGoal},
                    {"Buys", Buy},
                    {"Draws", Draw},
                    {"Publishes", Publish, Publish},
                    {"SetsTimes", SetTimes},
                    {"RacesInAnEvent", RaceInEvent, TakeSession},
                    {"RidesHisLesson", RideLesson, CheckLesson},
                    {"RacesInVersus", RaceInVersus, FollowMatch}};

// --- Power failures and lost answers

// Files of the game are only ever replaced, so copies can share them.
void CopyWorld(const fs::path& from, const fs::path& to) {
    fs::create_directories(to);
    fs::copy(from / "player", to / "player",
             fs::copy_options::recursive | fs::copy_options::create_hard_links);
    // The database is changed in place, so it gets a real copy. The wal file can hold commits that
    // are not in the main file yet, and without it they would be lost.
    for (const char* file : {"server.sqlite", "server.sqlite-wal"})
        if (exists(from / file)) fs::copy(from / file, to / file);
}

struct Moment {
    fs::path world;  // as the disks hold it then
    DateTime time;
    Belongings seen;  // for at least half a second
    std::string next;
};

/// Keeps the world before each change of a file, and after each change of the server.
class Recorder {
public:
    Recorder(Game& observed, fs::path observedWorld) : game(observed), world(std::move(observedWorld)) {
        Look();
        game.application.loop.AddWork(FrameLoop::Phase::Drawing, [this] { Look(); });
        beforeFileChange() = [this] {
            // Keep comes first, so that the copy is still without the change. The flag has to be
            // set after it, because Keep clears it, and tells the next request that the files have
            // moved on since the copy.
            Keep("a file changes");
            hasFileChanged = true;
        };
        WebRequest::substitute() = [this, answer = WebRequest::substitute()](const WebRequest& request) {
            // If nothing has changed since the last copy, another one would only show the same
            // world again.
            if (hasFileChanged || game.serverVersion() != keptVersion) Keep(request.url);
            return answer(request);
        };
    }
    // The hook outlives the recorder and holds a pointer to it, so it has to be emptied here.
    ~Recorder() { beforeFileChange() = {}; }

    void Keep(const std::string& next) {
        const fs::path copy = world.string() + " " + std::to_string(moments.size());
        CopyWorld(world, copy);
        moments.push_back({copy, game.application.clock.utcNow(), looks.front().second, next});
        hasFileChanged = false;
        keptVersion = game.serverVersion();
    }

    std::vector<Moment> moments;

private:
    void Look() {
        const double now = game.application.clock.unscaledTime;
        if (!looks.empty() && now < looks.back().first + 0.25) return;
        looks.emplace_back(now, Belongings::Look());
        while (looks.size() > 2 && looks[1].first <= now - 0.5) looks.pop_front();
    }

    Game& game;
    const fs::path world;
    // The front is what Keep takes as seen. With looks at 0, 0.25, 0.5 and 0.75, the one at 0 is
    // dropped at 0.75, because the one at 0.25 is then half a second old and takes its place.
    std::deque<std::pair<double, Belongings>> looks;  // by time
    bool hasFileChanged = true;
    int keptVersion = 0;
};

/// The player has come as far as the act that is tried.
class PowerFailure : public testing::TestWithParam<Act> {
protected:
    PowerFailure() {
        for (const Act& act : acts) {
            // Compares pointers, which works because the parameters are copies of acts and share
            // its strings.
            if (act.name == GetParam().name) break;
            // Each act has a game of its own that closes at the end of the round, so the next one
            // starts from the files alone. The time goes on in now.
            Game game(world, now);
            act.play(game);
            game.server.Pass(10);
            now = game.application.clock.utcNow();
        }
    }

    const TemporaryFolder folder;
    const fs::path world = folder.path / "world";
    DateTime now = DateTime::FromDate(2026, 7, 10) + TimeSpan::Hours(20);  // there is an event
};

}  // namespace

TEST_P(PowerFailure, TakesNothingAwayAtAnyMoment) {
    std::vector<Moment> moments;
    Belongings last;
    {
        // The block closes the game and empties the hook before the copies are started, as these
        // change files too.
        Game game(world, now);
        Recorder recorder(game, world);
        GetParam().play(game);
        game.server.Pass(10);
        recorder.Keep("he goes on");
        last = Belongings::Look();
        moments = std::move(recorder.moments);
    }
    for (const Moment& moment : moments) {
        Game game(moment.world, moment.time + TimeSpan::Seconds(5));
        GetParam().playAgain(game);
        // Settle has finished before FindFaults begins, so its checks of the running game see the
        // settled state.
        EXPECT_EQ(FindFaults(moment.seen, game.Settle(), last), "")
            << moment.world.filename() << ", before " << moment.next;
    }
}

// One answer of each kind to a request that has changed something. QRUX_ANSWERS=all loses every single one.
TEST_P(PowerFailure, IsNoWorseThanALostAnswer) {
    const bool isThorough = std::getenv("QRUX_ANSWERS") != nullptr;
    // For the first act the fixture has played nothing, so there is no world to copy yet. This
    // game makes one and closes at once.
    if (!exists(world)) Game(world, now);
    std::set<std::string> known;
    // So many requests pass untouched. If request 4 loses its answer, next becomes 5, and the
    // following round lets 0 to 4 through and looks from 5 on. As it grows, each round also gets a
    // new folder.
    for (size_t next = 0;;) {
        const fs::path copy = folder.path / std::to_string(next);
        CopyWorld(world, copy);
        Game game(copy, now);
        std::string lost;
        size_t requests = 0;
        WebRequest::substitute() = [&, answer = WebRequest::substitute()](const WebRequest& request) {
            const int before = game.serverVersion();
            const auto promise = answer(request);
            const bool isWanted =
                isThorough || (game.serverVersion() != before && !known.contains(request.url));
            // The count stands first, so that it goes up for every request, whatever the rest of
            // the condition says.
            if (requests++ < next || !lost.empty() || !isWanted) return promise;
            lost = request.url;
            known.insert(lost);
            next = requests;
            // The server has done its work by now, and only the game does not hear of it.
            return promise.Then([](const WebAnswer&) -> WebAnswer { throw Rejection("The line is cut"); });
        };
        GetParam().play(game);
        // Serves as both bounds, so after Settle the counters must be exactly what he was shown.
        const Belongings shown = Belongings::Look();
        EXPECT_EQ(FindFaults(shown, game.Settle(), shown), "") << "without the answer of " << lost;
        if (lost.empty()) break;
    }
}

// Who has no account has nobody who could give anything back. So he finds what he had at the end of a frame:
// the prizes of all races that he has won, and no part on his bike that is not his. From the first start on.
TEST(PowerFailureOfANewPlayer, LeavesEveryDeedWhole) {
    using Property = std::pair<std::set<std::string>, std::map<std::string, int64_t>>;
    const auto look = [] {
        const Belongings found = Belongings::Look();
        return Property(found.wins, found.counters);
    };
    const TemporaryFolder folder;
    const fs::path world = folder.path / "world";
    const DateTime now = DateTime::FromDate(2026, 7, 10);
    std::vector<fs::path> moments;
    const auto keep = [&] {
        moments.push_back(folder.path / std::to_string(moments.size()));
        CopyWorld(world, moments.back());
    };
    std::set<Property> whole;
    // The folder and the hook stand before the Game, because its start already changes files, and
    // CopyWorld needs a player folder to copy.
    fs::create_directories(world / "player");
    beforeFileChange() = keep;
    {
        Game game(world, now);
        GameMode::debug().earlyFinishLinePosition = 20;
        GameMode::debug().winRaceTime = 1;
        // Collects what he has at each drawing. What is there only between two of them does not
        // get into the set.
        game.application.loop.AddWork(FrameLoop::Phase::Drawing, [&] { whole.insert(look()); });
        for (const int track : {1, 2, 3}) {
            Race(game, track);
            FindInScenes<CareerMode>()->Unload();
        }
        game.application.RunFor(1);
        EXPECT_EQ(Belongings::Look().wins.size(), 3u);
        keep();
    }
    // The starts below would call keep as well, which would add to moments while the loop goes
    // through it.
    beforeFileChange() = {};
    for (const fs::path& moment : moments) {
        const Game game(moment, now + TimeSpan::Hours(1));
        // A win without its prize, for example, is missing in the set and fails here.
        EXPECT_TRUE(whole.contains(look())) << moment.filename();
        const auto& bike = UserDataManager::Get<Equipment>().data.bike;
        for (const auto& [type, part] : bike.bikePartsIds)
            EXPECT_TRUE(Service<Wallet>().OwnsItem(part)) << moment.filename() << ": " << part;
    }
}

// GoogleTest builds the names of the tests from these, so each act needs a name of its own, made
// of letters and digits.
INSTANTIATE_TEST_SUITE_P(ThePlayer, PowerFailure, testing::ValuesIn(acts),
                         [](const auto& act) { return std::string(act.param.name); });
