#pragma once

#include "game/account/login/LoginFlow.h"

namespace ZarvoNet {

/// Signs a developer in as any player of a server on this machine.
class EditorLoginFlow : public LoginFlow<EditorLoginFlow> {
public:
    /// An account that exists, by its password. No longer allowed.
    static Engine::Promise<LoginResult> Login(Engine::SceneObject& object, const std::string& userId,
                                              const std::string& password);
    static Engine::Promise<LoginResult> TestLogin(Engine::SceneObject& object, const std::string& playerId,
                                                  const std::string& username);

protected:
    Engine::Promise<LoginResult> LoginInternal() override;
    std::optional<API::IsConnected::Request> CreateLoginMethod() override;
    Engine::Promise<Credential> CreateNewAccountInternal() override;

private:
    std::string testPlayerId;
    std::string testUsername;
};

}  // namespace ZarvoNet
