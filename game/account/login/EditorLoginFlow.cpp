/*
 * Signs in as a given test player through the Game Center request, without any dialog. TestLogin
 * puts the player into the flow and starts it; LoginInternal then either returns an existing
 * account or throws, so the steps for new accounts have no work here.
 */
#include "game/account/login/EditorLoginFlow.h"

using Engine::Promise;

namespace ZarvoNet {

Promise<LoginResult> EditorLoginFlow::Login(Engine::SceneObject& object, const std::string&,
                                            const std::string&) {
    // The empty player ID makes LoginInternal reject the attempt.
    return TestLogin(object, "", "");
}

Promise<LoginResult> EditorLoginFlow::TestLogin(Engine::SceneObject& object, const std::string& playerId,
                                                const std::string& username) {
    // The flow on the object is reused if there is one, so both fields are set anew before it
    // runs.
    auto& flow = object.FindOrAdd<EditorLoginFlow>();
    flow.testPlayerId = playerId;
    flow.testUsername = username;
    return flow.RunLogin();
}

Promise<LoginResult> EditorLoginFlow::LoginInternal() {
    if (testPlayerId.empty()) throw Engine::Rejection("This action is not allowed in this version.");
    LoginResult result{.status = LoginResult::Status::LoginExistingAccount};
    const auto login = API::LoginGameCenter::SendRequest(*this, {testPlayerId, testUsername});
    result.credential = CredentialOf(co_await login);
    if (result.credential.username.empty()) {
        // Naming needs the rights of the account just received, so the request is sent with its
        // credential. The name is then copied into the result, which was read before the account
        // had one.
        const auto naming = SendAs(result.credential, [&] { return UpdateUsername(*this, testUsername); });
        co_await naming;
        result.credential.username = testUsername;
    }
    co_return result;
}

std::optional<API::IsConnected::Request> EditorLoginFlow::CreateLoginMethod() {
    throw std::logic_error("Developers have no login method");
}

Promise<Credential> EditorLoginFlow::CreateNewAccountInternal() {
    throw std::logic_error("Developers make no accounts");
}

}  // namespace ZarvoNet
