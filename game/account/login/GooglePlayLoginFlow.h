/*
 * Supplies the Google Play parts of a login that the base classes run: the texts, the identity to
 * look up and the login request. Passing itself to LoginFlow as T lets the static calls find or
 * add this very component on the screen's object.
 */
#pragma once

#include "game/account/login/GameServiceLoginFlow.h"

namespace ZarvoNet {

class GooglePlayLoginFlow : public LoginFlow<GooglePlayLoginFlow, GameServiceLoginFlow> {
public:
    static constexpr std::string_view analyticsLoginMethod = "googleplay";

protected:
    std::string_view serviceName() const override { return "Google Play"; }
    std::string_view unavailableText() const override { return "Google Play is not available."; }
    std::string_view loginMethod() const override { return analyticsLoginMethod; }
    std::optional<API::IsConnected::Request> CreateLoginMethod() override {
        return {{.googlePlayId = PlayerId()}};
    }
    Engine::Promise<API::LoginResponse> SendLogin(const API::LoginGooglePlay::Request& player) override {
        return API::LoginGooglePlay::SendRequest(*this, player);
    }
};

}  // namespace ZarvoNet
