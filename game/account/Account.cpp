#include "game/account/Account.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"
#include "game/foundation/FileUtil.h"

#include <utility>

using ZarvoNet::ServerName;
using ZarvoNet::Qrux::Wallet;

void Account::TakeAlong(const ServerName& last) {
    const ServerName now = Engine::Service<ServerName>();
    const Utils::Path file = now.credential(), before = last.credential();
    if (file.Exists() || !before.Exists()) return;
    try {
        auto credential = Engine::Json::Read<ZarvoNet::Credential>(before.ReadData());
        // Nobody but the game's own server hears the password for another one.
        if (!now.text.empty() && !last.text.empty()) credential.password.clear();
        Utils::FileUtil::SaveRecord(file, credential);
    } catch (const std::exception& error) {
        Engine::Log::Error("The last account cannot be read: " + std::string(error.what()));
    }
}

Engine::Promise<> Account::Load(Engine::Component& listener) {
    UserDataManager::ClearMemoryCache();
    const auto records = UserDataManager::LoadAll(listener);
    co_await Wallet::Load(listener);
    const std::vector wallet{Engine::Service<Wallet>().Synchronize()};
    co_await records;
    UserDataManager::UploadUserData();
    co_await Engine::AllSettled(wallet);  // without an answer it does so later
}

void Account::Refresh(Engine::Component& listener) {
    auto& credential = Engine::Service<ZarvoNet::GlobalSettings>().credential;
    if (!credential) return;
    ZarvoNet::API::Qrux::GetUser::SendRequest(listener, {.userId = credential->userId})
        .Done(listener, [&credential](const auto& answer) {
            const User& user = answer.user;
            if (!credential || !user.isMe()) return;
            const auto state = [&credential] {
                return std::pair(credential->username, credential->authentication);
            };
            const auto before = state();
            // A server that has only just heard of him knows no name.
            if (!user.username.empty()) credential->username = user.username;
            credential->authentication = user.authentication;
            if (state() != before) credential->Save();
        });
}
