#pragma once

#include "engine/core/Promise.h"

#include <memory>
#include <string>

/// The kit by which players sign in with a social network. No network is connected yet, so there is none.
class SocialNetwork {
public:
    struct Answer {
        std::string error;  ///< empty when it worked
        bool isCancelled = false;
        std::string rawResult;  ///< JSON
    };

    virtual ~SocialNetwork() = default;

    virtual Engine::Promise<> Init() = 0;
    virtual bool isInitialized() const = 0;
    virtual bool isLoggedIn() const = 0;
    virtual std::string version() const = 0;
    virtual Engine::Promise<Answer> LogIn() = 0;
    virtual void LogOut() = 0;
    /// Asks for what the network knows: "me?name".
    virtual Engine::Promise<Answer> Get(const std::string& path) = 0;

    /// The one that is connected; none without one.
    static std::unique_ptr<SocialNetwork>& Current();
};
