#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/api/Accounts.h"

#include <functional>
#include <utility>

namespace ZarvoNet {

/// Who the player has turned out to be.
struct LoginResult {
    enum class Status : int32_t { Canceled, CreateNewAccount, LoginExistingAccount, CreateGuestAccount };

    Status status{};
    std::string socialNetworkAccount;   ///< what a new account will be tied to: "Google Play account"
    std::string socialNetworkUsername;  ///< his name there
    Credential credential;              ///< of an existing account
};

struct CreateAccountResult {
    enum class Status : int32_t { UsernameUnavailable, Success };

    Status status{};
    Credential credential;
};

struct NewAccount {
    std::string username;
};

/// What all ways of signing in have in common. Each way derives from LoginFlow, below, and says who the
/// player is. Whatever fails leaves him signed out, and rejects the promise with a text for him.
class LoginProvider : public Engine::Component {
public:
    /// Whether an account is tied to an identity and has a name.
    static Engine::Promise<bool> DoesUserExist(Engine::Component& listener,
                                               API::IsConnected::Request identity);
    static Engine::Promise<> UpdateUsername(Engine::Component& listener, const std::string& username);
    /// Makes an account the one that is signed in, and keeps it on the device. What the player did before
    /// becomes part of a new account. Rejected when the account cannot be kept: he is then not signed in.
    static Engine::Promise<> LoggedIn(Engine::Component& listener, Credential credential, bool isNewAccount);

    /// Makes what the player did before he had an account part of the new one. The start of the game calls it
    /// again, as the last run may have ended in the middle of it.
    static void TakeProgressAlong(const Credential& newAccount);

    /// Sends a request as an account that is not signed in yet. The request takes the account along when it
    /// is made, so nobody else gets to see it.
    template <class Send>
    static auto SendAs(const Credential& account, Send send) {
        auto& current = Engine::Service<GlobalSettings>().credential;
        const auto before = std::exchange(current, account);
        auto answer = send();
        current = before;
        return answer;
    }

    /// Asked before an account that the player had before takes the place of what this device knows. When the
    /// answer is no, he has changed his mind.
    using Question = std::function<Engine::Promise<bool>(const Credential& account)>;

    /// An account is becoming the one that is signed in: from now on nobody may call it off.
    bool isSigningIn = false;

protected:
    /// Finds out who the player is.
    virtual Engine::Promise<LoginResult> LoginInternal() = 0;
    /// His identity, which may keep the name that it has. None for guests.
    virtual std::optional<API::IsConnected::Request> CreateLoginMethod() = 0;
    virtual Engine::Promise<Credential> CreateNewAccountInternal() = 0;

    /// The account that the player's identity has; without one it says that a new one is to be made.
    Engine::Promise<LoginResult> FindAccount();

    Engine::Promise<LoginResult> RunLogin(Question mayReplace = {});
    Engine::Promise<CreateAccountResult> RunCreation(NewAccount account);
};

/// A way of signing in, T. It lives on the object of the screen that asks for it:
///
///     GuestLoginFlow::Login(object()).Done(*this, [this](const LoginResult& result) {...});
template <class T, class Base = LoginProvider>
class LoginFlow : public Base {
public:
    static Engine::Promise<LoginResult> Login(Engine::SceneObject& object,
                                              LoginProvider::Question mayReplace = {}) {
        return ProviderOn(object).RunLogin(std::move(mayReplace));
    }
    /// Makes an account with the name that the player has chosen, if nobody else has it.
    static Engine::Promise<CreateAccountResult> CreateNewAccount(const NewAccount& account,
                                                                 Engine::SceneObject& object) {
        return ProviderOn(object).RunCreation(account);
    }

private:
    static LoginFlow& ProviderOn(Engine::SceneObject& object) { return object.FindOrAdd<T>(); }
};

/// What the answer to a login says of the account.
Credential CredentialOf(const API::LoginResponse& answer);

}  // namespace ZarvoNet
