#pragma once

#include "game/account/login/LoginFlow.h"

namespace ZarvoNet {

/// Signs in with a social network: see SocialNetwork.
class FacebookLoginFlow : public LoginFlow<FacebookLoginFlow> {
public:
    static constexpr std::string_view analyticsLoginMethod = "facebook";

    struct FacebookSession {
        std::string accessToken;  ///< never logged
        std::string facebookId;
        std::string name;
    };

    /// Makes the network ready, once a run.
    static void InitFacebook();

protected:
    Engine::Promise<LoginResult> LoginInternal() override;
    std::optional<API::IsConnected::Request> CreateLoginMethod() override;
    Engine::Promise<Credential> CreateNewAccountInternal() override;

private:
    /// False when the player has changed his mind.
    Engine::Promise<bool> SignIn();
    Engine::Promise<LoginResult> CheckAccount();

    std::optional<FacebookSession> session;  ///< of the last sign-in
};

}  // namespace ZarvoNet
