#pragma once

#include "engine/core/Promise.h"

#include <memory>
#include <string>

/// The kit by which players sign in with an Apple ID. It belongs to another platform, so there is none.
class AppleAuth {
public:
    enum class CredentialState { Revoked, Authorized, NotFound, Transferred };

    struct User {
        std::string id;  ///< empty for a credential of another kind
        std::string email;
    };
    /// What a failed login is rejected with.
    struct Error {
        static constexpr int canceled = 1001;

        int code = 0;
        std::string errorMessage;
    };

    virtual ~AppleAuth() = default;

    virtual void SetRevokedCallback(std::function<void()> callback) = 0;
    virtual Engine::Promise<CredentialState> GetCredentialState(const std::string& userId) = 0;
    virtual Engine::Promise<User> LogIn(bool includesEmail) = 0;
    /// With what the device remembers.
    virtual Engine::Promise<User> QuickLogIn() = 0;

    /// The one that is connected; none without one.
    static std::unique_ptr<AppleAuth>& Current();
};
