/*
 * Uses the login popup as a player does, by clicks and typing, and compares wallet and records
 * before and after. Begin starts a device and loads what the popup needs, Race makes some
 * progress, and Open shows the popup and counts the accounts it reports. The checks cover an
 * existing account replacing local progress, errors, a silent server, and times from before the
 * sign-in. The last test needs no popup and covers the rules for names.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/account/LoginPopup.h"
#include "game/account/UsernameValidator.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserNation.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/records/Stats.h"
#include "game/economy/Catalogues.h"
#include "game/economy/Wallet.h"
#include "game/services/GameServices.h"
#include "game/simulation/HighscoreManager.h"
#include "server/GameData.h"
#include "tests/flows/Hand.h"
#include "tests/game/levels/OnlineTest.h"

using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;
using ZarvoNet::Qrux::UserData::Stats;

namespace {

class LoginPopupTest : public OnlineTest {
protected:
    // Begins on a device whose service knows a player, and signs him in again if he was.
    void Begin(const TemporaryFolder& device, const std::string& player) {
        Start(device, TestClient(*server));
        GameServices::StandIn(player);
        Engine::Component& helper = application->helper();
        const auto credential = ZarvoNet::Credential::Load(helper);
        // Without a saved credential Load is rejected. That is the normal case of a signed-out
        // player, so it is no failure here.
        if (Settle(credential).isResolved())
            Engine::Service<GlobalSettings>().credential = credential.value();
        Settle(Catalogues::Load(helper));
        Settle(UserDataManager::LoadAll(helper));
        Settle(Wallet::Load(helper));
        // Comes last, when catalogues, records and wallet are loaded.
        Engine::Service<Wallet>().TakeStartEquipment();
    }
    // Does something for his progress.
    void Race(int64_t soft, int flips) {
        Engine::Service<Wallet>().EarnSoft(soft);
        Engine::Service<Wallet>().Save();
        ++UserDataManager::Get<Stats>().data.totalAttempts;
        UserDataManager::Get<Stats>().data.backflips += flips;
        UserDataManager::Get<Stats>().Save();
        // A signed-out player has no account to synchronise with, so his progress stays on the
        // device.
        if (Engine::Service<GlobalSettings>().isLoggedIn()) Settle(Engine::Service<Wallet>().Synchronize());
        application->RunFor(1);
    }
    static std::pair<int64_t, int64_t> progress() {
        return {Engine::Service<Wallet>().softAmount(), UserDataManager::Get<Stats>().data.backflips};
    }
    /// Opens the popup, and counts what it tells.
    LoginPopup& Open() {
        LoginPopup& popup = *LoginPopup::Open();
        // The counters belong to the fixture, so they outlast the popup and add up when a test
        // opens several.
        popup.onLoggedIn = [this](bool isNewAccount) { (isNewAccount ? newAccounts : oldAccounts)++; };
        application->RunFor(1);
        return popup;
    }
    void Click(const char* path) {
        Hand::Click(path);
        // Gives the popup time to show its next screen, which the following click or check relies
        // on.
        application->RunFor(1);
    }

    int newAccounts = 0, oldAccounts = 0;
};

}  // namespace

TEST_F(LoginPopupTest, BringsAPlayersProgressToHisOtherDevice) {
    Begin(phone, "cleo");
    Race(500, 3);
    LoginPopup& popup = Open();
    Click("List/Game");
    EXPECT_FALSE(popup.usernameInput->text().empty());  // the server has suggested one
    Hand::Click("NewAccount/Username");
    // The exclamation mark makes the suggested name invalid, and the button must close at once.
    // SetText then replaces the whole text, not just the last sign.
    Hand::Type("!");
    EXPECT_FALSE(popup.createNewAccountButton->canUse());
    popup.usernameInput->SetText("Cleo");
    Click("NewAccount/Create");
    EXPECT_EQ(newAccounts, 1);
    EXPECT_EQ(Popup<>::current(), nullptr);
    Race(20, 1);
    const auto earned = progress();
    // The device's service knows nobody this time, so the player can only be signed in through the
    // saved credential.
    Begin(phone, "");
    EXPECT_EQ(Engine::Service<GlobalSettings>().playerUsername(), "Cleo");
    EXPECT_EQ(progress(), earned);

    Begin(tablet, "cleo");
    // Progress of a signed-out player on the second device. After "No" it must be untouched, and
    // after "Yes" it must give way to what the account earned on the phone, not be added to it.
    Race(77, 7);
    const auto before = progress();
    Open();
    Click("List/Game");
    Click("Panel/No");  // it would take the place of what he has done here
    EXPECT_FALSE(Engine::Service<GlobalSettings>().isLoggedIn());
    EXPECT_EQ(progress(), before);
    Click("List/Game");
    Click("Panel/Yes");
    EXPECT_EQ(oldAccounts, 1);
    EXPECT_EQ(progress(), earned);
    EXPECT_EQ(Engine::Service<GlobalSettings>().playerUsername(), "Cleo");
}

TEST_F(LoginPopupTest, SaysWhatIsWrongAndCanBeTriedAgain) {
    Begin(phone, "");
    LoginPopup& popup = Open();
    // With no player known to the device's service there is no provider to offer, and only the
    // guest button remains.
    EXPECT_FALSE(popup.providers->isActive());
    StopServer();
    Click("Login/Guest");
    EXPECT_TRUE(popup.errorScreen->isActive());
    Click("Error/Ok");
    EXPECT_EQ(Popup<>::current(), nullptr);
    StartServer();
    // The first popup has closed with the error, so its reference is of no use from here on and a
    // new one is opened.
    Open();
    Click("Login/Guest");
    EXPECT_EQ(newAccounts, 1);
    EXPECT_TRUE(Engine::Service<GlobalSettings>().isLoggedIn());
}

TEST_F(LoginPopupTest, WhoDoesNotWantToWaitForASilentServerStaysSignedOut) {
    Begin(phone, "cleo");
    const LoginPopup& popup = Open();
    // Every request now gets a promise that nobody settles, which is how a server that never
    // answers looks to the game.
    Engine::WebRequest::substitute() = [](const Engine::WebRequest&) {
        return Engine::Deferred<Engine::WebAnswer>().promise();
    };
    Click("List/Game");
    Click("Loading/Close");
    // Giving up on a provider leads back to the choice, while giving up as a guest closes the
    // popup altogether, as the checks below show.
    EXPECT_TRUE(popup.loginScreen->isActive());
    Click("Login/Guest");
    Click("Loading/Close");
    EXPECT_EQ(Popup<>::current(), nullptr);
    EXPECT_FALSE(Engine::Service<GlobalSettings>().isLoggedIn());
}

TEST_F(LoginPopupTest, TimesFromBeforeTheFirstSignInCount) {
    using namespace ZarvoNet;
    const std::string level = BackEnd::GameData::Levels().front();
    Begin(phone, "");
    const Replay run = MakeRun(41);
    // Nobody is signed in yet, so the time can only be kept on the device until there is an
    // account to send it for.
    Settle(HighscoreManager::AddHighscore({.highscore = {{41}, level}}, &run));
    Open();
    Click("Login/Guest");
    application->RunFor(15);
    // Another account asks for the board, so the time must be on the server. Exactly one entry
    // also shows that it was not sent as two.
    const auto board = SignUp().Ask<API::Qrux::GetLeaderboard>({level}).highscores;
    ASSERT_EQ(board.size(), 1u);
    EXPECT_EQ(board.front().time, 41);
}

TEST_F(LoginPopupTest, NobodyBecomesAGuestByTheCross) {
    Begin(phone, "");
    Open().Init(true);
    // Closing the popup is no choice, so it must not make an account as the guest button would.
    Click("Frame/Close");
    EXPECT_EQ(Popup<>::current(), nullptr);
    EXPECT_FALSE(Engine::Service<GlobalSettings>().isLoggedIn());
}

TEST(UsernameValidator, KnowsWhichNamesPlayersCanHave) {
    Engine::Application application;
    // "fifteen_letters" has exactly 15 characters, the longest that is allowed, and shows the
    // underscore as valid like the hyphen and the digit in "a-b_9".
    for (const char* name : {"Cleo", "a-b_9", "fifteen_letters"})
        EXPECT_TRUE(UsernameValidator::IsValid(name));
    // Two characters are too few and the 16 of "sixteen__letters" too many. Blanks and letters
    // such as Å are refused too.
    for (const char* name : {"", "ab", "sixteen__letters", "a b c", "Åsa"})
        EXPECT_FALSE(UsernameValidator::IsValid(name));
    // The outer blanks go first and then the rest is cut to 15 characters. The cut falls right
    // after "many ", so that blank stays.
    EXPECT_EQ(UsernameValidator::Trim("  a name of many letters "), "a name of many ");
    // The mark holds for the exact spelling only, so "cleo" still passes here although the server
    // may refuse it.
    UsernameValidator::MarkUnavailable("Cleo");
    EXPECT_FALSE(UsernameValidator::IsValid("Cleo"));
    EXPECT_TRUE(UsernameValidator::IsValid("cleo"));
}
