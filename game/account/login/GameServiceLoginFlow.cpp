/*
 * Holds the sign-in that game services share, while derived classes supply the texts and the
 * requests. FindPlayer waits until the device knows an identified player, then FindAccount looks
 * for his account. The player is not copied into the flow: PlayerId asks GameServices anew at each
 * use.
 */
#include "game/account/login/GameServiceLoginFlow.h"

#include "game/foundation/TimeUtil.h"
#include "game/services/Analytics.h"
#include "game/services/GameServices.h"

using Engine::Promise;
using Engine::Rejection;

namespace ZarvoNet {

std::string GameServiceLoginFlow::PlayerId() {
    const auto& user = GameServices::localUser();
    // No user and a user without an ID both give an empty text; FindPlayer tells them apart for
    // its messages.
    return user ? user->id : "";
}

Rejection GameServiceLoginFlow::Refuse(std::string_view start, std::string_view end) const {
    // With "Game Center" as the service, "Your " and " user is loading, please try again." become
    // "Your Game Center user is loading, please try again."
    return Rejection(std::string(start) + std::string(serviceName()) + std::string(end));
}

Promise<> GameServiceLoginFlow::FindPlayer() {
    // Skipped when the ID is known already. Afterwards both checks are still needed, as
    // authenticating may end without a user or without his ID.
    if (PlayerId().empty()) co_await GameServices::Authenticate();
    if (!GameServices::localUser()) throw Refuse("Your ", " user is loading, please try again.");
    if (PlayerId().empty()) throw Refuse("Your ", " identifier is loading, please try again.");
}

Promise<LoginResult> GameServiceLoginFlow::LoginInternal() {
    // Thrown before the handlers are attached, so an unavailable service is not reported as a
    // failed login.
    if (!GameServices::isAvailable()) throw Rejection(std::string(unavailableText()));
    const auto report = [this](bool isIn) { Analytics::Login("authenticated", isIn, loginMethod()); };
    const auto search = FindPlayer();
    // The report covers finding the player alone; a failure in FindAccount after it is not counted
    // here.
    search.Done([report] { report(true); }).Fail([report](const Engine::Failure&) { report(false); });
    co_await search;

    const auto account = FindAccount();
    LoginResult result = co_await account;
    if (result.status == LoginResult::Status::LoginExistingAccount) co_return result;
    result.socialNetworkAccount = std::string(serviceName()) + " account";
    result.socialNetworkUsername = GameServices::localUser()->name;
    co_return result;
}

// The server gives the account of an identity, or makes it.
Promise<Credential> GameServiceLoginFlow::CreateNewAccountInternal() {
    if (!GameServices::isAvailable()) return Promise<Credential>::Rejected(std::string(unavailableText()));
    // An ID that is not empty also proves that there is a local user, whose name is read below.
    if (PlayerId().empty())
        return Promise<Credential>::Rejected(Refuse("Log in to ", " before creating a new account.").failure);
    return SendLogin({PlayerId(), GameServices::localUser()->name, Utils::TimeUtil::TimeZoneString()})
        .Then(CredentialOf);
}

}  // namespace ZarvoNet
