/*
 * Signs the player in with an Apple ID: FindUser makes sure that an ID is stored, then FindAccount
 * looks for an account that belongs to it. The ID passes between the steps through the preferences
 * behind AppleSignIn and not through members, so FindUser has to finish before the requests are
 * built.
 */
#include "game/account/login/AppleLoginFlow.h"

#include "game/account/login/AppleSignIn.h"
#include "game/foundation/TimeUtil.h"

using Engine::Promise;
using Engine::Rejection;

namespace ZarvoNet {

Promise<LoginResult> AppleLoginFlow::LoginInternal() {
    const auto& auth = AppleAuth::Current();
    if (!auth) throw Rejection("Apple Id login is not available");
    auth->SetRevokedCallback(AppleSignIn::DeleteCredentials);
    try {
        co_await FindUser(*auth);
    } catch (const Rejection& rejection) {
        const auto* error = rejection.failure.As<AppleAuth::Error>();
        // A cancelled dialog is an ordinary result for the caller; other failures go on as
        // exceptions.
        if (!error || error->code != AppleAuth::Error::canceled) throw;
        co_return LoginResult{.status = LoginResult::Status::Canceled};
    }

    const auto search = FindAccount();
    LoginResult result = co_await search;
    // The names below are filled in just for a player who has no account yet.
    if (result.status == LoginResult::Status::LoginExistingAccount) co_return result;
    const std::string email = AppleSignIn::email();
    result.socialNetworkAccount = "Apple ID";
    result.socialNetworkUsername = email.empty() ? "anonymous" : email;
    co_return result;
}

Promise<> AppleLoginFlow::FindUser(AppleAuth& auth) {
    AppleAuth::User user;
    if (AppleSignIn::appleId().empty()) {
        user = co_await auth.LogIn(true);
    } else {
        const auto state = co_await auth.GetCredentialState(AppleSignIn::appleId());
        // The stored ID still holds, so the player is not asked to sign in again.
        if (state == AppleAuth::CredentialState::Authorized) co_return;
        // Removed before the quick login: if that fails, the next attempt finds no ID and takes
        // the full login above.
        AppleSignIn::DeleteCredentials();
        user = co_await auth.QuickLogIn();
    }
    // Checked before saving, since an empty stored ID means that there is none.
    if (user.id.empty()) throw Rejection("Apple ID credential is null");
    AppleSignIn::SaveCredentials(user.id, user.email, true);
}

std::optional<API::IsConnected::Request> AppleLoginFlow::CreateLoginMethod() {
    return {{.appleId = AppleSignIn::appleId()}};
}

Promise<Credential> AppleLoginFlow::CreateNewAccountInternal() {
    return API::LoginApple::SendRequest(
               *this, {AppleSignIn::appleId(), AppleSignIn::email(), Utils::TimeUtil::TimeZoneString()})
        .Then(CredentialOf);
}

}  // namespace ZarvoNet
