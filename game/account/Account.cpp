/*
 * Keeps the credential on this device in step with what the server knows of the player. The
 * credential in GlobalSettings is shared with the rest of the game and may be reset or replaced
 * while a request runs, so SignInAgain and Refresh look at it again after the answer before they
 * write to it.
 */
#include "game/account/Account.h"

#include "engine/core/Log.h"
#include "engine/data/Service.h"
#include "game/account/login/LoginFlow.h"
#include "game/backend/CredentialFiles.h"
#include "game/backend/GetRequest.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/RandomExt.h"

#include <utility>

using ZarvoNet::ServerName;
using ZarvoNet::API::Qrux::GetUser;
using ZarvoNet::Qrux::Wallet;

void Account::TakeAlong(const ServerName& last) {
    const ServerName now = Engine::Service<ServerName>();
    const Utils::Path file = now.credential(), before = last.credential();
    // A file for the server at hand wins, so an account that the player already has there is not
    // overwritten.
    if (file.Exists() || !before.Exists()) return;
    try {
        auto credential = ZarvoNet::CredentialFiles::Read(before);
        credential.sharedFolder = credential.folderName();
        credential.isNewAccount = false;  // nobody has seen yet what it holds there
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

Engine::Promise<bool> Account::SignInAgain(Engine::Component& listener) {
    auto& credential = Engine::Service<ZarvoNet::GlobalSettings>().credential;
    // A copy, to be compared after the requests: by then the shared credential may be that of
    // somebody else.
    const std::string refused = credential->userId;
    const std::vector<ZarvoNet::Credential> others = ZarvoNet::CredentialFiles::FindOthers(*credential);
    // The candidates are tried one after the other, and the first that the server accepts is
    // taken. A rejection at either step goes on to the next.
    for (const ZarvoNet::Credential& other : others) {
        const GetUser::Request player{.userId = other.userId};
        try {
            // It does not hear the password before it has told that it has the account.
            const auto known =
                ZarvoNet::ZNRequestHandler::Get<GetUser::Response>(listener, GetUser::servletPath, player);
            co_await known;
            const auto accepted = ZarvoNet::LoginProvider::SendAs(
                other, [&] { return GetUser::SendRequest(listener, player); });
            co_await accepted;
        } catch (const Engine::Rejection&) {
            continue;
        }
        // The player may have signed out or in by himself while the requests ran. His own choice
        // must not be replaced then.
        if (!credential || !credential->IsMe(refused)) co_return false;
        credential = other;
        credential->Save();
        auto& versus = UserDataManager::Get<ZarvoNet::Qrux::UserData::Versus>();
        versus.ClearMemoryCache();
        const auto loaded = versus.Download(listener);
        co_await loaded;
        co_return true;
    }
    co_return false;
}

Engine::Promise<> Account::Load(Engine::Component& listener) {
    UserDataManager::ClearMemoryCache();
    // Begun before the wallet but awaited after it, so that both load side by side. The upload
    // stands behind this wait, so that it does not start before the account's own records have
    // been dealt with.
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
            // Saves only if the name or the authentication differs from before; the usual answer,
            // with nothing new, writes no file.
            if (state() != before) credential->Save();
        });
}
