#pragma once

#include "engine/core/Promise.h"

#include <string>
#include <string_view>
#include <vector>

namespace ZarvoNet::Qrux {

/// A part of a nation that has a leaderboard of its own.
struct UserRegion {
    std::string id;  ///< within its nation
    std::string name;
    std::string nativeName;  ///< may be empty

    const std::string& TryGetNativeName() const { return nativeName.empty() ? name : nativeName; }
};

/// A nation that a player can ride for.
struct UserNation {
    std::string id;          ///< two capital letters, such as SE
    std::string name;        ///< in English
    std::string nativeName;  ///< in the nation's own language; may be empty
    std::vector<UserRegion> regions;

    const std::string& TryGetNativeName() const { return nativeName.empty() ? name : nativeName; }
    /// In the player's language.
    std::string localizedName() const;
    /// None when the id is empty, or unknown, which is logged.
    const UserRegion* GetRegion(std::string_view regionId) const;

    /// Reads all nations from their tables. Everything below needs them.
    static Engine::Promise<> LoadNations(Engine::Component& listener);
    static const std::vector<UserNation>& nations();
    /// None when the id is empty, or unknown, which is logged.
    static const UserNation* GetNation(std::string_view id);
};

}  // namespace ZarvoNet::Qrux
