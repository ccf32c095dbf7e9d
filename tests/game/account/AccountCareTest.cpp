/*
 * Plays the game against servers that run inside the test, to see what becomes of a player's
 * account, money, times and matches when he changes servers or a server loses its accounts. Each
 * session is one Game, and the sessions of a test share a device folder, so what an earlier one
 * left there is what a later one finds. Within a session the tests read and change the global
 * services, and a TestClient asks the server directly where its own view matters. Earlier sessions
 * sit in blocks of their own and end with Leave, so that one is gone before the next begins.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "game/backend/AccountNews.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/News.h"
#include "game/foundation/TimeUtil.h"
#include "game/hub/MainMenu.h"
#include "game/menus/AlertPopup.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "game/simulation/HighscoreManager.h"
#include "server/GameData.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/CurrentMenu.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"
#include "tests/server/TestClient.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace ZarvoNet;
using API::Qrux::GetLeaderboard;
using Qrux::Wallet;
using Qrux::UserData::Stats;
using Qrux::UserData::Versus;

namespace {

bool isAtHome() {
    return CurrentMenu<MainMenu>();
}

// The game with a player who knows it, on a server. His own one has no name.
struct Game {
    // An empty name goes with the server's owner password, any other name with an empty one. So
    // Game(device, own) passes "" and the password of own, while Game(device, other, "friend")
    // passes "friend" and no password.
    Game(const TemporaryFolder& device, const BackEnd::Server& server, const std::string& serverName = {})
        : Game(device, server.url(), serverName, serverName.empty() ? server.ownerPassword() : "") {}
    Game(const TemporaryFolder& device, const std::string& url, const std::string& serverName,
         const std::string& ownerPassword = {})
        : application({.dataFolder = device.path}) {
        // All settings are made before EntryPoint is added, because the game starts with it and
        // must already find the address, the name and the password. Agreed terms and the skipped
        // onboarding leave the way to the main menu free, and the constructor waits for that menu
        // so that a test can act at once.
        application.preferences.SetInt("AgreedToTOS", 1);
        GameABTests::onboarding.SetDebugOverrideVersion(OnboardingVersion::NoOnboarding);
        Service<GlobalSettings>().serverUrl = url;
        Service<GlobalSettings>().ownerPassword = ownerPassword;
        Service<ServerName>().text = serverName;
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil(isAtHome, 30);
    }
    // Writes the credential straight into the settings and saves it, without any request to a
    // server. A Game has to be running, as the services belong to it. The name is "Anna" for
    // whatever account is given, and later checks look for that name.
    static void SignInAs(const TestClient& account) {
        auto& credential = Service<GlobalSettings>().credential;
        credential = {
            .userId = account.userId, .username = "Anna", .password = account.password, .isNewAccount = true};
        credential->Save();
    }
    static void Synchronize() {
        // The wait ends when the promise is no longer pending, so a refused synchronisation ends
        // it too and shows only in the checks that follow.
        const auto heard = Service<Wallet>().Synchronize();
        RunUntil([&] { return !heard.isPending(); });
    }
    // One more frame runs after Quit, so that whatever reacts to it gets its turn while the game
    // still exists.
    void Leave() {
        application.Quit();
        application.RunFrame();
    }
    /// Closes the offers that come meanwhile.
    void WaitFor(const std::function<bool()>& isSo) {
        RunUntil(
            [&] {
                // The condition is asked before anything is closed, otherwise a popup that the
                // test waits for could be shut in the same check. Alerts stay open in any case,
                // since they are the questions that the tests answer or want to be absent.
                if (isSo()) return true;
                if (Popup<>::current() && !dynamic_cast<AlertPopup*>(Popup<>::current()))
                    Popup<>::current()->Close();
                return false;
            },
            30);
    }
    /// Takes the offer of a server that does not know him.
    void BecomeGuest() {
        // The way leads from the question through the login popup to the guest button. It is over
        // only when somebody is signed in and the main menu is back, so the caller can read the
        // new credential straight away.
        WaitFor([] { return FindInScenes<AlertPopup>(); });
        Hand::Click("Panel/Yes");
        application.RunFor(1);
        Hand::Click("Login/Guest");
        RunUntil([] { return Service<GlobalSettings>().isLoggedIn() && isAtHome(); }, 20);
    }

    // Being a member, it exists before the constructor's body uses preferences, services and
    // scene, and it lives exactly as long as the session.
    Application application;
};

// The player meets somebody in versus.
std::string BeginMatch(const TestClient& player) {
    // This calls the overload with two players, not itself. The opponent is a copy of the player's
    // client that signs in anew, so both talk to the same server.
    const auto match = BeginMatch(player, TestClient(player).SignIn());
    UserDataManager::Get<Versus>().data.timerStartedDate = Utils::TimeUtil::serverTime();
    // The id returned below is what the tests later expect in currentChallengeId.
    Versus::SetChallenge({.challenge = match.challenge, .opponentChallenge = match.opponentChallenge});
    return match.challenge->id;
}

}  // namespace

// Three sessions: the player earns something on his own server, then refuses the offer of another
// one, then takes it at the second attempt. The 777 coins, the 7 backflips and the time of 41 are
// the traces that must turn up on the other server at the end.
TEST(AccountCare, AServerThatDoesNotKnowThePlayerTakesHimInWithAllThatHeHas) {
    const TemporaryFolder device, ownFolder, otherFolder;
    const BackEnd::Server own({.dataFolder = ownFolder.path}), other({.dataFolder = otherFolder.path});
    const std::string level = BackEnd::GameData::Levels().front();
    const TestClient account = TestClient(own.url()).SignIn();
    int64_t money = 0;
    {
        Game game(device, own);
        Game::SignInAs(account);
        Service<Wallet>().EarnSoft(777);
        Service<Wallet>().Save();
        UserDataManager::Get<Stats>().data.backflips = 7;
        UserDataManager::Get<Stats>().Save();
        const Replay run = MakeRun(41);
        HighscoreManager::AddHighscore({.highscore = {{41}, level}}, &run);
        // The time has reached the first server before the player leaves. The other server can
        // therefore get it only if the game sends it once more, not as a leftover that was still
        // waiting.
        game.WaitFor([&] { return !HighscoreManager::HasUnsyncedScore(level); });
        Game::Synchronize();
        // The amount is read after synchronising and not assumed to be 777, as the wallet may hold
        // more than was earned here.
        money = Service<Wallet>().softAmount();
        game.Leave();
    }
    {
        Game game(device, other, "friend");
        game.WaitFor([] { return FindInScenes<AlertPopup>(); });
        Hand::Click("Panel/No");
        // The same step of 200 brings the question back in the next session, where the player
        // agreed and then closed the login. After a plain no it must stay away for the rest of the
        // session.
        game.application.clock.Advance(200);
        game.application.RunFor(5);
        EXPECT_FALSE(FindInScenes<AlertPopup>());  // he has said so
        game.Leave();
    }
    Game game(device, other, "friend");
    // A reference to the optional in the settings, so each later use sees the credential of that
    // moment and not the one from the start.
    const auto& credential = Service<GlobalSettings>().credential;
    const auto wait = [&] { game.WaitFor([] { return FindInScenes<AlertPopup>(); }); };
    wait();
    Hand::Click("Panel/Yes");
    game.application.RunFor(1);
    Hand::Click("Frame/Close");  // he changes his mind, and is asked again later
    game.application.RunFor(1);
    // Closing the login must leave the old account in place, for until a new one exists it is all
    // the player has.
    ASSERT_TRUE(credential);
    EXPECT_EQ(credential->userId, account.userId);
    game.application.clock.Advance(200);
    wait();
    Hand::Click("Panel/Yes");
    game.application.RunFor(1);
    Hand::Click("Login/Guest");
    // The old credential is still there while the guest is being created, so being signed in
    // proves nothing here. Only a different user id shows that the new account has arrived.
    RunUntil([&] { return credential && credential->userId != account.userId && isAtHome(); }, 20);
    // Leaves time for records and times to go up before the server is asked about them.
    game.application.RunFor(10);
    EXPECT_EQ(credential->username, "Anna");
    EXPECT_EQ(Service<Wallet>().softAmount(), money);

    // This client takes over the guest's id and password, so the answers below show what the
    // server has stored and not what the game believes.
    TestClient here(other.url());
    here.userId = credential->userId;
    here.password = credential->password;
    const std::string flips = "Stats+backflips";
    EXPECT_EQ(here.Ask<API::Qrux::GetUserData>({{flips}, {}}).fields.at(flips), "7");
    EXPECT_EQ(here.Ask<API::Qrux::SynchronizeWallet>().soft.amount(), money);
    const auto board = here.Ask<GetLeaderboard>({level}).highscores;
    // Must stop the test, since front() of an empty board is undefined.
    ASSERT_FALSE(board.empty());
    EXPECT_EQ(board.front().time, 41);
}

// Each server has its own account for the player, but his money is one amount that goes along. If
// he has 1000 after the first session, the guest's 100 make it 1100 at home, 10 more make it 1110,
// and the friend's server must then arrive at 1110 as well.
TEST(AccountCare, ThePlayerIsAtHomeOnEachServer) {
    const TemporaryFolder device, ownFolder, otherFolder;
    const BackEnd::Server own({.dataFolder = ownFolder.path}), other({.dataFolder = otherFolder.path});
    const TestClient account = TestClient(own.url()).SignIn();
    const auto money = [] { return Service<Wallet>().softAmount(); };
    const auto earn = [](int amount) {
        Service<Wallet>().EarnSoft(amount);
        Service<Wallet>().Save();
        Game::Synchronize();
    };
    const auto userId = [] { return Service<GlobalSettings>().credential->userId; };
    int64_t before = 0;
    {
        Game game(device, own);
        Game::SignInAs(account);
        earn(1000);
        before = money();
        game.Leave();
    }
    std::string guest;
    {
        Game game(device, other, "friend");
        game.BecomeGuest();
        guest = userId();
        earn(100);
        game.Leave();
    }
    {
        Game game(device, own);
        EXPECT_EQ(userId(), account.userId);
        EXPECT_EQ(money(), before + 100);
        earn(10);
        EXPECT_EQ(account.Ask<API::Qrux::SynchronizeWallet>().soft.amount(), before + 110);
        game.Leave();
    }
    Game game(device, other, "friend");
    EXPECT_EQ(userId(), guest);
    Game::Synchronize();
    EXPECT_EQ(money(), before + 110);
}

// Matches and trophies belong to the account on one server, unlike money. The 7 trophies from home
// must not appear at the friend's, and each server must show its own match again on the second
// visit.
TEST(AccountCare, AMatchWaitsOnTheServerWhereItWasFound) {
    const TemporaryFolder device, ownFolder, otherFolder;
    const BackEnd::Server own({.dataFolder = ownFolder.path}), other({.dataFolder = otherFolder.path});
    const TestClient account = TestClient(own).SignIn();
    std::string atHome, atFriends;
    {
        Game game(device, own);
        Game::SignInAs(account);
        UserDataManager::Get<Versus>().data.trophies = 7;
        atHome = BeginMatch(account);
        game.Leave();
        // Older games had one file for all servers.
        const Utils::Path file = GamePaths::userData().WithFileName("Unencrypted-Versus.qrux");
        // Leave has written the record under a name with the user id. Moving it to the name
        // without one makes the older state, and it has to wait until the game has stopped
        // writing. The next session is on the friend's server, which must not take the file for
        // its own.
        file.WithFileName("Unencrypted-Versus-" + account.userId + ".qrux").Move(file);
    }
    {
        Game game(device, other, "friend");
        // The record is checked through this reference before and after the guest signs in, as
        // neither the unknown account nor the new one may show the match from home.
        const Versus& record = UserDataManager::Get<Versus>().data;
        EXPECT_EQ(record.trophies, 0);
        game.BecomeGuest();
        EXPECT_EQ(record.currentChallengeId, "");
        EXPECT_EQ(record.trophies, 0);
        TestClient guest(other);
        guest.userId = Service<GlobalSettings>().credential->userId;
        guest.password = Service<GlobalSettings>().credential->password;
        atFriends = BeginMatch(guest);
        game.Leave();
    }
    for (const auto& [server, name, match] :
         {std::tuple(&own, "", atHome), std::tuple(&other, "friend", atFriends)}) {
        // The tuples hold pointers, so the loop goes back to the running servers with all that
        // they have stored.
        Game game(device, *server, name);
        game.application.RunFor(3);
        const Versus& record = UserDataManager::Get<Versus>().data;
        EXPECT_EQ(record.currentChallengeId, match);
        EXPECT_TRUE(record.currentChallenge);
        game.Leave();
    }
}

// Both servers are visited under the name "friend", so to the game they are one server that lost
// its accounts and later has them again. The device must keep both accounts and pick the one that
// the server knows, without asking.
TEST(AccountCare, AServerThatGetsItsAccountsBackKnowsThePlayerAgain) {
    const TemporaryFolder device, before, after;
    const BackEnd::Server server({.dataFolder = before.path}), emptied({.dataFolder = after.path});
    const TestClient account = TestClient(server.url()).SignIn();
    // SignInAs puts the name only on the device, so the server has to be told it separately.
    account.Ask<API::UpdateUser>({"Anna"});
    const auto userId = [] { return Service<GlobalSettings>().credential->userId; };
    {
        Game game(device, server.url(), "friend");
        Game::SignInAs(account);
        game.Leave();
    }
    std::string guest;
    {
        Game game(device, emptied.url(), "friend");
        game.BecomeGuest();
        guest = userId();
        Service<Wallet>().EarnSoft(777);
        Service<Wallet>().Save();
        game.Leave();
    }
    for (const auto& [url, player] : {std::pair(server.url(), account.userId), {emptied.url(), guest}}) {
        Game game(device, url, "friend");
        const int64_t money = Service<Wallet>().softAmount();
        // The game may start with the other account and change by itself. WaitFor leaves alerts
        // open, so the check for one further down would still find a question that came up
        // meanwhile.
        game.WaitFor([&] { return userId() == player; });
        EXPECT_EQ(Service<GlobalSettings>().credential->username, "Anna");
        Game::Synchronize();
        EXPECT_EQ(Service<Wallet>().softAmount(), money);
        EXPECT_FALSE(FindInScenes<AlertPopup>());
        game.Leave();
    }
}

// An older game kept one account, for whatever server it played on.
TEST(AccountCare, AStartWithAWrongAddressLocksNobodyOut) {
    const TemporaryFolder device, friendsFolder;
    const BackEnd::Server server({.dataFolder = friendsFolder.path});
    const TestClient account = TestClient(server.url()).SignIn();
    // No server is started at this address, so nobody there can confirm or refuse the account.
    const std::string nobody = "http://127.0.0.1:1/";
    {
        Game game(device, nobody, "");
        Game::SignInAs(account);
        game.Leave();
    }
    // The account comes from the friend's server but was saved while the game pointed elsewhere.
    // The wrong address must not cost the player his account, the first visit to the friend must
    // accept it, and the second must find it again.
    for (const char* name : {"wrong", "friend", "friend"}) {
        const bool isWrong = name == std::string("wrong");
        Game game(device, isWrong ? nobody : server.url(), name);
        const auto& credential = Service<GlobalSettings>().credential;
        // There is nothing to wait for at the wrong address, where the account just has to stay as
        // it is.
        if (!isWrong) game.WaitFor([&] { return credential->password == account.password; });
        game.application.RunFor(3);
        EXPECT_FALSE(FindInScenes<AlertPopup>()) << name;
        EXPECT_EQ(credential->userId, account.userId);
        game.Leave();
    }
}

TEST(AccountCare, AServerOfThisMachineThatBeginsAnewHearsThePlayersNameAgain) {
    const TemporaryFolder device, before, after;
    const BackEnd::Server server({.dataFolder = before.path}), emptied({.dataFolder = after.path});
    const TestClient account = TestClient(server.url()).SignIn();
    {
        Game game(device, server);
        Game::SignInAs(account);
        Service<Wallet>().EarnSoft(1);  // the server has something to lose
        Service<Wallet>().Save();
        Game::Synchronize();
        // The refusal is announced by hand after a synchronisation, when the server does know the
        // account. The game must not turn it into a question.
        News<AccountRefused>()({});  // that is over and done with
        game.application.RunFor(3);
        EXPECT_FALSE(FindInScenes<AlertPopup>());
        game.Leave();
    }
    Game game(device, emptied);
    Game::Synchronize();  // it has just done so with the other one
    TestClient other(emptied.url());
    // The emptied server is asked again and again until it knows the old user id under the old
    // name. On the player's own server this happens without a popup and without a new account.
    RunUntil([&] { return other.Ask<API::Qrux::GetUser>({account.userId}).user.username == "Anna"; });
}
