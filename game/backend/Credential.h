#pragma once

#include "engine/core/Promise.h"
#include "game/backend/Authentication.h"

#include <optional>
#include <string>

namespace ZarvoNet {

/// The account that the player is signed in with. Its file holds the password in a protected form.
struct Credential {
    std::string userId;
    std::string username;
    std::string password;  ///< issued by the back end; never logged
    std::optional<std::string> avatarUrl;
    Authentication authentication{};
    bool isNewAccount = false;  ///< what the player had done before he signed in has become the account's
    /// The id of the account with which it shares the player's files, as those on other servers do; empty
    /// when it has its own.
    std::string sharedFolder;

    bool isModerator() const { return authentication > Authentication::User; }
    bool isAdmin() const { return authentication > Authentication::Moderator; }
    const std::string& folderName() const { return sharedFolder.empty() ? userId : sharedFolder; }
    bool IsMe(const std::string& id) const { return id == userId; }
    std::string ToText() const;  ///< for the log

    /// Reads the file. Rejected when there is none, or none that can be read; that one is then set aside, so
    /// that it is not written over.
    static Engine::Promise<Credential> Load(Engine::Component& listener);
    /// Writes the file. Without it the player cannot come back to an account that has nothing but this
    /// password, so he must be told when the promise is rejected.
    Engine::Promise<> Save() const;

    ENGINE_DESCRIBE(Credential, (), userId, username, password, avatarUrl, authentication, isNewAccount,
                    sharedFolder)
};

}  // namespace ZarvoNet
