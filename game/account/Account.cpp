#include "game/account/Account.h"

#include "engine/core/Log.h"
#include "engine/data/Service.h"
#include "game/backend/CredentialFiles.h"
#include "game/backend/GetRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"
#include "game/foundation/RandomExt.h"

#include <utility>

using ZarvoNet::ServerName;
using ZarvoNet::API::Qrux::GetUser;
using ZarvoNet::Qrux::Wallet;

void Account::TakeAlong(const ServerName& last) {
    const ServerName now = Engine::Service<ServerName>();
    const Utils::Path file = now.credential(), before = last.credential();
    if (file.Exists() || !before.Exists()) return;
    try {
        auto credential = ZarvoNet::CredentialFiles::Read(before);
        // Nobody hears the password for another server. The game's own takes him in with any; what an older
        // game has kept for it may be that for the server at hand.
        if (now.text.empty())
            credential.password = RandomExt::Digits(40);
        else if (!last.text.empty())
            credential.password.clear();
        credential.Save();
    } catch (const std::exception& error) {
        Engine::Log::Error("The last account cannot be read: " + std::string(error.what()));
    }
}

Engine::Promise<bool> Account::FindPassword(Engine::Component& listener) {
    auto& credential = Engine::Service<ZarvoNet::GlobalSettings>().credential;
    const ZarvoNet::Credential refused = *credential;
    const std::vector<std::string> others = ZarvoNet::CredentialFiles::FindOtherPasswords(refused);
    if (others.empty()) co_return false;
    const GetUser::Request player{.userId = refused.userId};
    try {
        // It does not hear them before it has told that it has the account; the game's own would take any.
        if (!Engine::Service<ServerName>().text.empty()) {
            const auto known =
                ZarvoNet::ZNRequestHandler::Get<GetUser::Response>(listener, GetUser::servletPath, player);
            co_await known;
        }
    } catch (const Engine::Rejection&) {
        co_return false;
    }
    for (const std::string& password : others) {
        if (!credential || !credential->IsMe(refused.userId)) co_return false;
        credential->password = password;
        try {
            const auto accepted = GetUser::SendRequest(listener, player);
            co_await accepted;
            if (credential) credential->Save();
            co_return true;
        } catch (const Engine::Rejection&) {
            if (credential && credential->IsMe(refused.userId)) credential->password = refused.password;
        }
    }
    co_return false;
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
    GetUser::SendRequest(listener, {.userId = credential->userId})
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
