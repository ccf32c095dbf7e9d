#pragma once

#include "game/backend/Authentication.h"

#include <string>

/// A player as the server lists him.
struct User {
    std::string userId;
    std::string username = "Unknown";  ///< until somebody tells it
    std::string avatarUrl;
    ZarvoNet::Authentication authentication{};

    /// The player who is signed in; only while there is one.
    static User CreateMe();
    bool isMe() const;

    ENGINE_DESCRIBE(User, (), userId, username, avatarUrl, authentication)
};
