/*
 * Answers two kinds of news about the account. A refusal only sets a flag, on which OnFrame acts
 * when the player is signed in at the main menu and the pause is over: it first tries to get him
 * in again without a word, and asks him about a new account only if that fails. Data lost by the
 * server is sent again at once, without asking.
 */
#include "game/account/AccountCare.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/ui/EventSystem.h"
#include "game/account/Account.h"
#include "game/account/LoginPopup.h"
#include "game/backend/AccountNews.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"
#include "game/foundation/News.h"
#include "game/levels/DraftManager.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/Menu.h"
#include "game/simulation/HighscoreManager.h"

#include <limits>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::Wallet;

namespace {

// Leaves out the wallet, which AccountCare::TellAllAgain adds.
void TellRecordsAgain() {
    UserDataManager::TellAllAgain();
    Service<DraftManager>().TellAllAgain();
    ZarvoNet::HighscoreManager::TellAllAgain();
}

// Signed in, and with nothing else to look at.
bool isAtHome() {
    return Service<GlobalSettings>().isLoggedIn() && Popup<>::canComeUnasked() &&
           Menu<>::current()->isMainMenu();
}

}  // namespace

void AccountCare::OnCreate() {
    News<AccountRefused>().Add(*this, [this](const AccountRefused&) { isRefused = true; });
    News<ServerLostData>().Add(*this, [this](const ServerLostData&) {
        // Comes before the upload below, which is to carry what is marked here.
        TellRecordsAgain();
        DraftManager::GetManifest(*this);  // tells which tracks need not be sent
        UserDataManager::UploadUserData();
        if (const auto& credential = Service<GlobalSettings>().credential)
            ZarvoNet::API::UpdateUser::SendRequest(*this, {credential->username});
    });
}

void AccountCare::TellAllAgain() {
    TellRecordsAgain();
    Service<Wallet>().TellAllAgain();
}

void AccountCare::OnFrame() {
    if (isRefused && isAtHome() && Application::Current().clock.realTime() >= nextOffer) OfferNewAccount();
}

Promise<> AccountCare::OfferNewAccount() {
    constexpr double pause = 120;  // seconds
    // Keeps OnFrame from starting a second offer while this one waits for the server or the
    // player.
    nextOffer = std::numeric_limits<double>::infinity();
    // The server may know him again by now, as when it was restored.
    isRefused = false;
    const std::string userId = Service<GlobalSettings>().credential->userId;
    const std::vector known{ZarvoNet::API::Qrux::GetUser::SendRequest(*this, {.userId = userId})};
    co_await AllSettled(known);
    // The flag was cleared above, so it is true here only if a new refusal arrived during the
    // request. A request that failed for another reason leads to no question.
    if (isRefused) {
        const auto found = Account::SignInAgain(*this);
        isRefused = !co_await found;
        if (!isRefused) {
            TellAllAgain();
            Service<Wallet>().Synchronize();
            UserDataManager::UploadUserData();
            if (isAtHome()) LoginPopup::ReloadMainMenu();
        }
    }
    AlertPopup::Button answer{};
    if (isRefused) {
        // The requests took their time, and the player may have opened something else meanwhile.
        co_await Until(isAtHome);
        Service<EventSystem>().BeginUnasked();
        const auto asked =
            AlertPopup::Show(AlertPopup::Type::YesNo, "Menus/Login/UnknownTitle", "Menus/Login/Unknown");
        answer = co_await asked;
    }
    // After a No the time stays infinite and no further offer comes from this object. In the other
    // cases, also when there was no question, the next one can come after 120 seconds at the
    // earliest.
    if (answer != AlertPopup::Button::No) nextOffer = Application::Current().clock.realTime() + pause;
    if (answer == AlertPopup::Button::Yes) SignInAnew();
}

void AccountCare::SignInAnew() {
    auto& settings = Service<GlobalSettings>();
    auto& credential = settings.credential;
    // A copy, since the credential is reset below and onClose may have to put it back.
    const auto before = credential;
    settings.sharedFolder = before->folderName();
    credential.reset();

    LoginPopup& login = LoginPopup::Open()->Init(false);
    login.usernameBefore = before->username;
    login.onLoggedIn = [this](bool isNewAccount) {
        isRefused = false;
        Service<GlobalSettings>().sharedFolder.clear();
        if (isNewAccount) {
            TellAllAgain();
            UserDataManager::UploadUserData();
        }
        Service<Wallet>().Synchronize();
        LoginPopup::ReloadMainMenu();
    };
    // He has changed his mind.
    login.onClose = [before] {
        auto& now = Service<GlobalSettings>();
        now.sharedFolder.clear();
        // The popup closes after a successful sign-in too. There is a credential by then, and the
        // old one must not replace it.
        if (!now.credential) now.credential = before;
    };
}
