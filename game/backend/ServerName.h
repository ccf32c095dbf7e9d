#pragma once

#include "game/foundation/Path.h"

#include <string>

namespace ZarvoNet {

/// Tells the server at hand from others, as the player has an account on each. Empty for the game's own.
struct ServerName {
    std::string text;

    /// The file of his account there.
    Utils::Path credential() const;
};

}  // namespace ZarvoNet
