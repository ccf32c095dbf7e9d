#pragma once

#include "engine/core/PerRun.h"

#include <optional>
#include <string>

namespace ZarvoNet {

/// The account that the player is signed in with.
struct Credential {
    std::string userId;
};

/// What the client of the back end knows all over the program.
struct GlobalSettings {
    std::optional<Credential> credential;  ///< none until the player has signed in

    static GlobalSettings& Current() {
        static Engine::PerRun<GlobalSettings> settings;
        return *settings;
    }
};

}  // namespace ZarvoNet
