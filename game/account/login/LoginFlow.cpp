/*
 * Runs signing in and account creation for the ways of signing in, which fill in LoginInternal,
 * CreateLoginMethod and CreateNewAccountInternal. RunLogin and RunCreation both start by clearing
 * the credential in GlobalSettings and then carry the new one in their result. LoggedIn saves it
 * to the device first and puts it into GlobalSettings last, so a failure on the way leaves the
 * player signed out. For a new account it also moves the folders of the time before the login.
 */
#include "game/account/login/LoginFlow.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GamePaths.h"
#include "game/backend/UnsyncedTrackStats.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/PlayerData.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/FileUtil.h"

using Engine::Component;

using Engine::Promise;

namespace ZarvoNet {
namespace {

// What the player did before he had an account becomes the account's, unless it has a folder already.
void MoveFolder(const Utils::Path& from, const Utils::Path& to, const std::string& kind) {
    // These checks make a repeated call harmless: after a finished move the source is gone, and a
    // target that exists is never written over.
    if (!from.Exists() || to.Exists()) return;
    try {
        from.Move(to);
    } catch (const std::exception& error) {
        // A failed move is logged and goes no further, so the login carries on without the old
        // data.
        Engine::Log::Error("Failed to rename " + kind + " path directory. User data will be lost. " +
                           error.what());
    }
}

}  // namespace

Credential CredentialOf(const API::LoginResponse& answer) {
    return {.userId = answer.userId,
            .username = answer.username,
            .password = answer.password,
            .authentication = answer.authentication};
}

Promise<bool> LoginProvider::DoesUserExist(Component& listener, API::IsConnected::Request identity) {
    return API::IsConnected::SendRequest(listener, identity)
        .Then([](const API::IsConnected::Response& answer) {
            // An identity whose account has no name yet counts as unknown, so the player is sent
            // on to choose one.
            return !answer.userId.empty() && !answer.userName.empty();
        });
}

Promise<> LoginProvider::UpdateUsername(Component& listener, const std::string& username) {
    return API::UpdateUser::SendRequest(listener, {username}).Then([] {});
}

Promise<> LoginProvider::LoggedIn(Component&, Credential credential, bool isNewAccount) {
    credential.isNewAccount = isNewAccount;
    // A new account takes over the shared folder set for this device; an existing one keeps what
    // its credential says.
    if (isNewAccount) credential.sharedFolder = Engine::Service<GlobalSettings>().sharedFolder;
    Engine::Log::Info("Logged in " + credential.ToText() +
                      " isNewAccount=" + (isNewAccount ? "true" : "false"));
    // Before anything moves: without its password nobody comes back to a guest's account.
    try {
        co_await credential.Save();
    } catch (const Engine::Rejection&) {
        throw Engine::Rejection(ErrorUtil::ForPlayer(Engine::Localisation::Text("Errors/DiskFull")));
    }
    if (isNewAccount) {
        // Waits until unsaved stats are written, so that this write is not still under way while
        // the folders are renamed.
        if (UnsyncedTrackStats::isDirty()) co_await UnsyncedTrackStats::Save();
        TakeProgressAlong(credential);
    }
    // From here on the player counts as signed in. It comes after the save and the moves, so a
    // rejection above never leaves a half-made login behind.
    const auto& account = Engine::Service<GlobalSettings>().credential = std::move(credential);
    // An account with its own folder is done. One that shares a folder starts with empty versus
    // data, which is saved at once.
    if (account->sharedFolder.empty()) co_return;
    auto& versus = UserDataManager::Get<Qrux::UserData::Versus>();
    versus.data = {};
    versus.Save();
}

void LoginProvider::TakeProgressAlong(const Credential& newAccount) {
    // With a shared folder there is nothing to move, as the account does not use a folder named
    // after its own id.
    if (!newAccount.sharedFolder.empty()) return;
    MoveFolder(GamePaths::notLoggedInSavePath(), GamePaths::GetUserSavePath(newAccount.userId), "save");
    MoveFolder(GamePaths::notLoggedInTempPath(), GamePaths::GetUserTempPath(newAccount.userId), "temp");
}

Promise<LoginResult> LoginProvider::RunLogin(Question mayReplace) {
    Engine::Service<GlobalSettings>().credential.reset();
    co_await Engine::NextFrame();
    LoginResult result = co_await LoginInternal();
    if (result.status != LoginResult::Status::LoginExistingAccount) co_return result;

    const std::string bike = "Equipment+bike";
    // SendAs puts the former credential back as soon as the request is made. The wait comes
    // afterwards, so other requests sent in the meantime do not go out under this account.
    const auto request = SendAs(result.credential,
                                [&] { return API::Qrux::GetUserData::SendRequest(*this, {.keys = {bike}}); });
    const auto answer = co_await request;
    // An account of another game, or one that never got as far as a bike.
    const auto found = answer.fields.find(bike);
    // Without the field, or with a bike whose text lacks "Engine", the account counts as new: the
    // question is skipped and LoggedIn moves the earlier progress into it.
    const bool isNew = found == answer.fields.end() || found->second.find("Engine") == std::string::npos;
    result.credential.isNewAccount = isNew;
    if (!isNew && mayReplace) {
        const auto question = mayReplace(result.credential);
        const bool isAgreed = co_await question;
        // Nothing has been saved or moved yet, but the credential was cleared at the start, so he
        // stays signed out.
        if (!isAgreed) co_return LoginResult{.status = LoginResult::Status::Canceled};
    }
    isSigningIn = true;
    co_await LoggedIn(*this, result.credential, isNew);
    co_return result;
}

Promise<LoginResult> LoginProvider::FindAccount() {
    // The identity is dereferenced unchecked, so a flow whose CreateLoginMethod gives none, as for
    // guests, must not call this.
    const auto question = DoesUserExist(*this, *CreateLoginMethod());
    const bool isKnown = co_await question;
    LoginResult result{.status = LoginResult::Status::CreateNewAccount};
    if (!isKnown) co_return result;
    result.status = LoginResult::Status::LoginExistingAccount;
    // The same call serves both cases: here its answer is taken as the account that the identity
    // already has, in RunCreation as the one just made.
    result.credential = co_await CreateNewAccountInternal();
    co_return result;
}

Promise<CreateAccountResult> LoginProvider::RunCreation(NewAccount account) {
    Engine::Service<GlobalSettings>().credential.reset();
    co_await Engine::NextFrame();
    const API::IsUsernameAvailable::Request question{account.username, CreateLoginMethod()};
    const auto name = co_await API::IsUsernameAvailable::SendRequest(*this, question);
    // A default result has status 0, which is UsernameUnavailable.
    if (!name.available) co_return CreateAccountResult();

    CreateAccountResult result{.status = CreateAccountResult::Status::Success};
    result.credential = co_await CreateNewAccountInternal();
    // The new account is not in GlobalSettings yet, so the renaming has to be sent through SendAs.
    const auto naming = SendAs(result.credential, [&] { return UpdateUsername(*this, account.username); });
    co_await naming;
    // The credential was issued before the renaming, so the chosen name is filled in by hand
    // before LoggedIn saves it.
    result.credential.username = account.username;
    result.credential.isNewAccount = true;
    isSigningIn = true;
    co_await LoggedIn(*this, result.credential, true);
    co_return result;
}

}  // namespace ZarvoNet
