/*
 * Supplies what GameServiceLoginFlow leaves open for Game Center: its texts, its name in reports
 * and its requests. The order of the sign-in is set by the base class.
 */
#pragma once

#include "game/account/login/GameServiceLoginFlow.h"

namespace ZarvoNet {

class GameCenterLoginFlow : public LoginFlow<GameCenterLoginFlow, GameServiceLoginFlow> {
public:
    static constexpr std::string_view analyticsLoginMethod = "gamecenter";

protected:
    std::string_view serviceName() const override { return "Game Center"; }
    std::string_view unavailableText() const override { return "Game Center service is not available."; }
    std::string_view loginMethod() const override { return analyticsLoginMethod; }
    std::optional<API::IsConnected::Request> CreateLoginMethod() override {
        return {{.gameCenterId = PlayerId()}};
    }
    // The base class describes the player in the Google Play form, and the Game Center request
    // accepts it unchanged.
    Engine::Promise<API::LoginResponse> SendLogin(const API::LoginGooglePlay::Request& player) override {
        return API::LoginGameCenter::SendRequest(*this, player);
    }
};

}  // namespace ZarvoNet
