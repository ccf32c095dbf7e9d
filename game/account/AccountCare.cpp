#include "game/account/AccountCare.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/account/LoginPopup.h"
#include "game/backend/AccountNews.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"
#include "game/foundation/FileUtil.h"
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

void TellAllAgain() {
    UserDataManager::TellAllAgain();
    Service<DraftManager>().TellAllAgain();
    ZarvoNet::HighscoreManager::TellAllAgain();
}

// From there a new account takes over what is its player's. Whatever else lies there he gave up when he
// signed in.
void CopyToNobody(const Utils::Path& account, const Utils::Path& nobody) {
    const auto files = Utils::FileUtil::FilesIn(account.dir);
    if (files.empty()) return;
    Utils::FileUtil::SafeDeleteDirectory(nobody, true);
    for (const Utils::Path& file : files)
        Utils::FileUtil::SaveFile(
            Utils::Path::FromFilepath(nobody.dir / file.unsafePath().lexically_relative(account.dir)),
            file.ReadData());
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
        TellAllAgain();
        UserDataManager::UploadUserData();
        if (const auto& credential = Service<GlobalSettings>().credential)
            ZarvoNet::API::UpdateUser::SendRequest(*this, {credential->username});
    });
}

void AccountCare::OnFrame() {
    if (isRefused && isAtHome() && Application::Current().clock.realTime() >= nextOffer) OfferNewAccount();
}

Promise<> AccountCare::OfferNewAccount() {
    constexpr double pause = 120;  // seconds
    nextOffer = std::numeric_limits<double>::infinity();
    // The server may know him again by now, as when it was restored.
    isRefused = false;
    const std::string userId = Service<GlobalSettings>().credential->userId;
    const std::vector known{ZarvoNet::API::Qrux::GetUser::SendRequest(*this, {.userId = userId})};
    co_await AllSettled(known);
    AlertPopup::Button answer{};
    if (isRefused) {
        co_await Until(isAtHome);
        const auto asked =
            AlertPopup::Show(AlertPopup::Type::YesNo, "Menus/Login/UnknownTitle", "Menus/Login/Unknown");
        answer = co_await asked;
    }
    nextOffer = Application::Current().clock.realTime() + pause;
    if (answer == AlertPopup::Button::Yes) SignInAnew();
}

void AccountCare::SignInAnew() {
    auto& credential = Service<GlobalSettings>().credential;
    const auto before = credential;
    CopyToNobody(GamePaths::userSavePath(), GamePaths::notLoggedInSavePath());
    CopyToNobody(GamePaths::userTempPath(), GamePaths::notLoggedInTempPath());
    credential.reset();
    TellAllAgain();
    Service<Wallet>().TellAllAgain();

    LoginPopup& login = LoginPopup::Open()->Init(false);
    login.usernameBefore = before->username;
    login.onLoggedIn = [this](bool) {
        isRefused = false;
        Service<Wallet>().Synchronize();
        LoginPopup::ReloadMainMenu();
    };
    // He has changed his mind.
    login.onClose = [before] {
        auto& now = Service<GlobalSettings>().credential;
        if (now) return;
        Utils::FileUtil::SafeDeleteDirectory(GamePaths::notLoggedInSavePath(), true);
        Utils::FileUtil::SafeDeleteDirectory(GamePaths::notLoggedInTempPath(), true);
        now = before;
    };
}
