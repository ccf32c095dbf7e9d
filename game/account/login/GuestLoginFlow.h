#pragma once

#include "game/account/login/LoginFlow.h"

namespace ZarvoNet {

/// Signs in with an account that nothing but this device knows. Nothing is sent before the account is made.
class GuestLoginFlow : public LoginFlow<GuestLoginFlow> {
public:
    static constexpr std::string_view analyticsLoginMethod = "guest";

protected:
    Engine::Promise<LoginResult> LoginInternal() override;
    std::optional<API::IsConnected::Request> CreateLoginMethod() override { return {}; }
    Engine::Promise<Credential> CreateNewAccountInternal() override;
};

}  // namespace ZarvoNet
