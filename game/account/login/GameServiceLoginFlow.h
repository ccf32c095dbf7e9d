#pragma once

#include "game/account/login/LoginFlow.h"

#include <string_view>

namespace ZarvoNet {

/// Signs in as the player whom the device knows: see GameServices. Each service derives from it.
class GameServiceLoginFlow : public LoginProvider {
protected:
    virtual std::string_view serviceName() const = 0;  ///< "Google Play"
    virtual std::string_view unavailableText() const = 0;
    virtual std::string_view loginMethod() const = 0;  ///< for reports
    virtual Engine::Promise<API::LoginResponse> SendLogin(const API::LoginGooglePlay::Request& player) = 0;

    Engine::Promise<LoginResult> LoginInternal() override;
    Engine::Promise<Credential> CreateNewAccountInternal() override;

    static std::string PlayerId();  ///< empty while nobody is authenticated

private:
    /// Makes sure that the service tells who plays.
    Engine::Promise<> FindPlayer();
    Engine::Rejection Refuse(std::string_view start, std::string_view end) const;
};

}  // namespace ZarvoNet
