#include "game/account/Account.h"

#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"

#include <utility>

using ZarvoNet::Qrux::Wallet;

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
