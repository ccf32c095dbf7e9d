/*
 * Signs in through Facebook and finds the matching account. InitFacebook has to have finished
 * first, or LoginInternal refuses. SignIn then leaves the token and ID in session, from which
 * CheckAccount and the later creation of an account draw what they send. The access token goes to
 * the server but is cut out of texts that are logged or shown.
 */
#include "game/account/login/FacebookLoginFlow.h"

#include "engine/core/PerRun.h"
#include "engine/data/Json.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/Analytics.h"
#include "game/services/SocialNetwork.h"

using Engine::Promise;
using Engine::Rejection;

namespace Json = Engine::Json;

namespace ZarvoNet {
namespace {

Engine::PerRun<bool> didRunFacebookInit;

// What is read of the network's answers.
struct FacebookLoginResponse {
    // The members are named like the fields of the network's answer, so renaming one would stop it
    // from being read.
    std::string access_token;
    std::string user_id;

    ENGINE_DESCRIBE(FacebookLoginResponse, (), access_token, user_id)
};

struct FacebookNameResponse {
    std::string name;

    ENGINE_DESCRIBE(FacebookNameResponse, (), name)
};

// The answer as it may be logged or shown.
std::string WithoutToken(std::string result, const std::string& token) {
    // Takes out the token and keeps the rest: with the token abc, "token=abc&id=7" becomes
    // "token=&id=7".
    const size_t at = token.empty() ? result.npos : result.find(token);
    return at == result.npos ? result : result.erase(at, token.size());
}

std::string ReadName(const SocialNetwork::Answer& answer) {
    // The network's own error comes first, as there may be no answer to parse beside it.
    if (!answer.error.empty()) throw Rejection(answer.error);
    if (answer.rawResult.empty()) throw Rejection("Facebook returned empty result for me");
    const auto name = Json::Read<FacebookNameResponse>(answer.rawResult).name;
    if (name.empty()) throw Rejection("Facebook name was null or empty");
    return name;
}

}  // namespace

void FacebookLoginFlow::InitFacebook() {
    const auto& network = SocialNetwork::Current();
    // The flag is set only once there is a network, so a call made too early does not use up the
    // one attempt. It is set before Init ends, so a second call meanwhile does nothing.
    if (!network || std::exchange(*didRunFacebookInit, true)) return;
    network->Init().Done([] {
        const auto& ready = SocialNetwork::Current();
        const auto text = [](bool value) { return value ? "True" : "False"; };
        Engine::Log::Info(std::string("Facebook init complete IsLoggedIn='") + text(ready->isLoggedIn()) +
                          "' IsInitialized='" + text(ready->isInitialized()) + "'");
    });
}

// A failure at any point ends the network's session too.
Promise<LoginResult> FacebookLoginFlow::LoginInternal() {
    const auto& network = SocialNetwork::Current();
    // This refusal stands before the try block, so it does not log out of a network that is not
    // ready.
    if (!network || !network->isInitialized()) {
        co_await Engine::NextFrame();
        throw Rejection("Initializing Facebook. Please try again.");
    }
    const auto report = [](bool isIn) { Analytics::Login("authenticated", isIn, analyticsLoginMethod); };
    try {
        const auto signIn = SignIn();
        // Reports true just when the player is in; cancelling reports false through Done, and a
        // failure does so through Fail.
        signIn.Done(report).Fail([report](const Engine::Failure&) { report(false); });
        const bool isIn = co_await signIn;
        // Cancelling is a result and not an exception, so it passes by the logout below.
        if (!isIn) co_return LoginResult{.status = LoginResult::Status::Canceled};
        const auto check = CheckAccount();
        co_return co_await check;
    } catch (...) {
        network->LogOut();
        throw;
    }
}

Promise<bool> FacebookLoginFlow::SignIn() {
    const auto login = co_await SocialNetwork::Current()->LogIn();
    if (!login.error.empty()) throw Rejection(login.error);
    if (login.isCancelled) co_return false;
    if (login.rawResult.empty()) throw Rejection("Facebook login result was empty");
    const auto answer = Json::Read<FacebookLoginResponse>(login.rawResult);
    // Cut here, before the text is first used, because both the log and the rejection below take
    // it.
    const std::string shown = WithoutToken(login.rawResult, answer.access_token);
    Engine::Log::Info("Facebook login result:\n" + shown);
    if (answer.access_token.empty() || answer.user_id.empty()) throw Rejection(shown);
    // The name stays empty until CheckAccount has read it.
    session = FacebookSession{answer.access_token, answer.user_id, {}};
    co_return true;
}

Promise<LoginResult> FacebookLoginFlow::CheckAccount() {
    const auto name = SocialNetwork::Current()->Get("me?name");  // on its way while the server is asked
    const auto search = FindAccount();
    LoginResult result = co_await search;
    // Returns before the name is looked at, so a failed name request does not keep a player from
    // an account that he has.
    if (result.status == LoginResult::Status::LoginExistingAccount) co_return result;
    session->name = ReadName(co_await name);
    result.socialNetworkAccount = "Facebook account";
    result.socialNetworkUsername = session->name;
    co_return result;
}

std::optional<API::IsConnected::Request> FacebookLoginFlow::CreateLoginMethod() {
    // Without a session the request is empty, but there still is one.
    if (!session) return API::IsConnected::Request();
    return {{.appFacebookId = session->facebookId, .facebookAccessToken = session->accessToken}};
}

Promise<Credential> FacebookLoginFlow::CreateNewAccountInternal() {
    // This is no coroutine, so a throw would leave the call itself; a rejected promise reaches the
    // caller the same way as a failed request.
    if (!session) return Promise<Credential>::Rejected("Log in to Facebook before creating a new account");
    return API::LoginFacebook::SendRequest(*this, {.accessToken = session->accessToken,
                                                   .appFacebookId = session->facebookId,
                                                   .facebookApi = SocialNetwork::Current()->version(),
                                                   .timeZone = Utils::TimeUtil::TimeZoneString()})
        .Then(CredentialOf);
}

}  // namespace ZarvoNet
