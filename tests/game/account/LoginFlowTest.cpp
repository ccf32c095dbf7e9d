/*
 * Runs the sign-in flows for guests, Google Play and Facebook without their popup, and checks what
 * they leave in the settings, on the device and on the server. Login comes first and either signs
 * in to an account that exists or reports that one has to be made, which CreateNewAccount then
 * does. The folders phone and tablet are two devices, and Begin starts the game on one of them. It
 * also leaves a progress file for the signed-out player, whose later place shows whether his
 * progress went into the account. Settle turns the promises of the flows into results to look at.
 */
#include "engine/core/Files.h"
#include "engine/data/Service.h"
#include "game/account/Account.h"
#include "game/account/login/FacebookLoginFlow.h"
#include "game/account/login/GooglePlayLoginFlow.h"
#include "game/account/login/GuestLoginFlow.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/PlayerData.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Equipment.h"
#include "game/services/GameServices.h"
#include "game/services/SocialNetwork.h"
#include "server/Database.h"
#include "tests/game/levels/OnlineTest.h"

using namespace ZarvoNet;
using Qrux::Wallet;

namespace {

class LoginFlowTest : public OnlineTest {
protected:
    // Begins with the files of a device, and nobody signed in.
    void Begin(const TemporaryFolder& device) {
        Start(device, TestClient(*server));
        screen = &Engine::SceneObject::Create("Login");
        // The file lies in the folder of the signed-out player. Its content "much" is the mark
        // that ProgressOf later looks for in the folder of an account.
        Engine::ReplaceFile((GamePaths::notLoggedInSavePath().AppendDir("Data").unsafePath()) / "progress",
                            "much");
    }
    // Returns the optional in the settings by reference, so every call shows who is signed in at
    // that moment.
    static const std::optional<Credential>& account() { return Engine::Service<GlobalSettings>().credential; }
    // A missing file gives "", which the tests read as progress that did not come along.
    static std::string ProgressOf(const std::string& userId) {
        const auto file = GamePaths::GetUserSavePath(userId).AppendDir("Data").WithFileName("progress");
        return file.Exists() ? file.ReadData() : "";
    }

    // Begin makes a new one each time, so it has to run before any flow is given *screen.
    Engine::SceneObject* screen = nullptr;
};

// A network that knows one player.
struct FakeNetwork : SocialNetwork {
    Engine::Promise<> Init() override { return Engine::Promise<>::Resolved(); }
    bool isInitialized() const override { return true; }
    bool isLoggedIn() const override { return isIn; }
    std::string version() const override { return "1"; }
    Engine::Promise<Answer> LogIn() override {
        // Set even if the answer is cancelled or useless, so that isIn being false afterwards
        // proves that the flow has logged out again.
        isIn = true;
        return Engine::Promise<Answer>::Resolved(login);
    }
    void LogOut() override { isIn = false; }
    Engine::Promise<Answer> Get(const std::string&) override {
        return Engine::Promise<Answer>::Resolved({.rawResult = R"({"name":"Cleo"})"});
    }

    Answer login;
    bool isIn = false;
};

}  // namespace

TEST_F(LoginFlowTest, AGuestTakesAllAlongThatHeDidBefore) {
    Begin(phone);
    // For a guest Login makes no account yet, it only says that one is to be created.
    EXPECT_EQ(Settle(GuestLoginFlow::Login(*screen)).value().status, LoginResult::Status::CreateGuestAccount);
    const auto created = Settle(GuestLoginFlow::CreateNewAccount({"Anna"}, *screen));
    ASSERT_TRUE(created.isResolved()) << created.failure().message;
    ASSERT_TRUE(account());
    EXPECT_EQ(account()->username, "Anna");
    EXPECT_EQ(ProgressOf(account()->userId), "much");
    // The progress has been moved and not copied, so the next player without an account on this
    // device does not inherit it.
    EXPECT_FALSE(GamePaths::notLoggedInSavePath().Exists());
    const std::string password = account()->password, userId = account()->userId;
    // npos means that the password does not stand in the saved file in plain text.
    EXPECT_EQ(Engine::ReadFile(GamePaths::credential().unsafePath()).find(password), std::string::npos);

    // Somebody else cannot have the name, and stays signed out.
    Begin(tablet);
    // "anna" collides with "Anna", so the server compares names without regard to case. A taken
    // name is an ordinary result with a status, while a server out of reach rejects the promise.
    const auto taken = Settle(GuestLoginFlow::CreateNewAccount({"anna"}, *screen));
    EXPECT_EQ(taken.value().status, CreateAccountResult::Status::UsernameUnavailable);
    StopServer();
    EXPECT_TRUE(Settle(GuestLoginFlow::CreateNewAccount({"Bo"}, *screen)).isRejected());
    // Neither failure may sign anybody in or touch the signed-out player's files, or he could not
    // try again with all his progress.
    EXPECT_FALSE(account());
    EXPECT_EQ(ProgressOf(userId), "");
    EXPECT_TRUE(GamePaths::notLoggedInSavePath().Exists());
}

// A guest never signs in again; who has another device may have chosen his name there.
TEST_F(LoginFlowTest, ADeviceHearsWhoItsPlayerIsByNow) {
    Begin(phone);
    Settle(GuestLoginFlow::CreateNewAccount({"Anna"}, *screen));
    ASSERT_FALSE(account()->isModerator());
    // The change is made in the database behind the game's back, so the device can learn of it
    // only through Refresh.
    BackEnd::Database(database).Run("UPDATE users SET authentication = 1, username = 'Bo'");
    Account::Refresh(application->helper());
    // The limit of 200 frames makes a refresh that never arrives fail the check below and not hang
    // the test.
    for (int i = 0; !account()->isModerator() && i < 200; ++i) application->RunFrame();
    EXPECT_TRUE(account()->isModerator());
    // Reads the credential back from its file, as the news must last beyond this session.
    const Credential kept = Settle(Credential::Load(application->helper())).value();
    EXPECT_TRUE(kept.isModerator());
    EXPECT_EQ(kept.username, "Bo");
}

TEST_F(LoginFlowTest, TheDevicesServiceBringsAnAccountBack) {
    Begin(phone);
    // No service has been put in place yet, so the flow has to fail with a message for the player.
    EXPECT_EQ(Settle(GooglePlayLoginFlow::Login(*screen)).failure().message, "Google Play is not available.");
    GameServices::StandIn("cleo");
    const auto first = Settle(GooglePlayLoginFlow::Login(*screen)).value();
    EXPECT_EQ(first.status, LoginResult::Status::CreateNewAccount);
    EXPECT_EQ(first.socialNetworkAccount + ": " + first.socialNetworkUsername, "Google Play account: cleo");
    ASSERT_TRUE(Settle(GooglePlayLoginFlow::CreateNewAccount({"Cleo"}, *screen)).isResolved());
    const std::string userId = account()->userId;
    Settle(API::Qrux::SetUserData::SendRequest(
        application->helper(), {{{"Equipment+bike", R"({"bikePartsIds":{"Engine":"a"}})", true, 5}}}));

    // On another device the account comes as it is: what was done there before stays apart.
    Begin(tablet);
    GameServices::StandIn("cleo");
    // Here Login alone signs the player in, and no CreateNewAccount follows. That is why account()
    // can be checked right away.
    const auto second = Settle(GooglePlayLoginFlow::Login(*screen)).value();
    EXPECT_EQ(second.status, LoginResult::Status::LoginExistingAccount);
    EXPECT_FALSE(second.credential.isNewAccount);
    EXPECT_EQ(account()->userId, userId);
    // The tablet's own progress file must not get into the folder of an account that was made
    // elsewhere.
    EXPECT_EQ(ProgressOf(userId), "");
}

TEST_F(LoginFlowTest, AnAccountIsWorthWhatItWasBeforeAGuestSignsIn) {
    // Half of the money is spent, so the wallet has both an earned and a spent side. For 1000 that
    // gives 1000 and 500, leaving 500, and for 5000 it leaves 2500.
    const auto begin = [&](const TemporaryFolder& device, int money) {
        Begin(device);
        GameServices::StandIn("cleo");
        Settle(UserDataManager::LoadAll(application->helper()));
        Settle(Wallet::Load(application->helper()));
        Engine::Service<Wallet>().EarnSoft(money);
        Engine::Service<Wallet>().SpendSoft(money / 2);
        Settle(Engine::Service<Wallet>().Save());
    };
    begin(phone, 1000);
    Settle(GooglePlayLoginFlow::Login(*screen));
    ASSERT_TRUE(Settle(GooglePlayLoginFlow::CreateNewAccount({"Cleo"}, *screen)).isResolved());
    // The return type auto& matters, since a plain auto would return a copy and the change to the
    // bike would be lost.
    const auto equipment = []() -> auto& {
        return UserDataManager::Get<Qrux::UserData::Equipment>();
    };
    equipment().data.bike.bikePartsIds[BikePartType::Engine] = "a";
    equipment().Save();
    EXPECT_TRUE(Settle(Engine::Service<Wallet>().Synchronize()).isResolved());

    begin(tablet, 5000);
    EXPECT_FALSE(Settle(GooglePlayLoginFlow::Login(*screen)).value().credential.isNewAccount);
    // Login changes the account but not the wallet in memory, which still has the tablet's 5000 -
    // 2500. Only Account::Load puts the account's 1000 earned and 500 spent in its place, without
    // adding the two up.
    EXPECT_EQ(Engine::Service<Wallet>().softAmount(), 2500);
    Settle(Account::Load(application->helper()));
    EXPECT_EQ(Engine::Service<Wallet>().soft, (Wallet::Currency{1000, 500, 0}));
    EXPECT_EQ(equipment().data.bike.bikePartsIds.at(BikePartType::Engine), "a");
}

TEST_F(LoginFlowTest, ASocialNetworkNeverShowsItsToken) {
    Begin(phone);
    EXPECT_EQ(Settle(FacebookLoginFlow::Login(*screen)).failure().message,
              "Initializing Facebook. Please try again.");
    // The cast holds because the object was assigned in the same expression.
    // SocialNetwork::Current() owns it, and the reference serves to change its answers later.
    auto& network = static_cast<FakeNetwork&>(*(SocialNetwork::Current() = std::make_unique<FakeNetwork>()));
    // An empty user_id makes the login fail, and the message repeats the answer with the token
    // blanked out.
    network.login.rawResult = R"({"access_token":"secret","user_id":""})";
    EXPECT_EQ(Settle(FacebookLoginFlow::Login(*screen)).failure().message,
              R"({"access_token":"","user_id":""})");
    // The network had let the player in, so the flow must log him out again after the failure.
    EXPECT_FALSE(network.isIn);
    network.login.rawResult = R"({"access_token":"secret","user_id":"7"})";
    EXPECT_EQ(Settle(FacebookLoginFlow::Login(*screen)).value().socialNetworkUsername, "Cleo");
    ASSERT_TRUE(Settle(FacebookLoginFlow::CreateNewAccount({"Cleo"}, *screen)).isResolved());
    const std::string userId = account()->userId;
    // The same user id 7 now has an account, so a second login leads to it and not to a new one.
    EXPECT_EQ(Settle(FacebookLoginFlow::Login(*screen)).value().credential.userId, userId);
    // Replaces the whole answer, so nothing of the earlier rawResult remains. Giving up is a
    // result with a status and not a failure.
    network.login = {.isCancelled = true};
    EXPECT_EQ(Settle(FacebookLoginFlow::Login(*screen)).value().status, LoginResult::Status::Canceled);
}
