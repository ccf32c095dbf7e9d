/*
 * Answers the login at once with CreateGuestAccount, so RunLogin stops there and signs nobody in;
 * the account itself is requested, with the device's time zone, when RunCreation calls
 * CreateNewAccountInternal.
 */
#include "game/account/login/GuestLoginFlow.h"

#include "game/foundation/TimeUtil.h"

namespace ZarvoNet {

Engine::Promise<LoginResult> GuestLoginFlow::LoginInternal() {
    return Engine::Promise<LoginResult>::Resolved(
        {.status = LoginResult::Status::CreateGuestAccount, .socialNetworkAccount = "Guest account"});
}

Engine::Promise<Credential> GuestLoginFlow::CreateNewAccountInternal() {
    return API::LoginGuest::SendRequest(*this, {Utils::TimeUtil::TimeZoneString()}).Then(CredentialOf);
}

}  // namespace ZarvoNet
