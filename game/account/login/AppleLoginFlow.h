#pragma once

#include "game/account/login/LoginFlow.h"
#include "game/services/AppleAuth.h"

namespace ZarvoNet {

/// Signs in with an Apple ID, which AppleSignIn remembers.
class AppleLoginFlow : public LoginFlow<AppleLoginFlow> {
public:
    static constexpr std::string_view analyticsLoginMethod = "apple";

protected:
    Engine::Promise<LoginResult> LoginInternal() override;
    std::optional<API::IsConnected::Request> CreateLoginMethod() override;
    Engine::Promise<Credential> CreateNewAccountInternal() override;

private:
    /// Makes sure that AppleSignIn knows who the player is.
    Engine::Promise<> FindUser(AppleAuth& auth);
};

}  // namespace ZarvoNet
