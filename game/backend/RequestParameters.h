#pragma once

#include "engine/data/Describe.h"
#include "engine/data/JsonText.h"

#include <optional>
#include <string>

namespace ZarvoNet {

/// What every request holds: it travels as JSON in the form field "json".
struct RequestParameters {
    std::string version;  ///< of the protocol
    std::string game;
    std::string gameVersion;
    std::string platform;
    std::optional<std::string> userId;  ///< none when nobody is signed in
    std::optional<std::string> password;
    Engine::JsonText data;  ///< the operation's own request

    ENGINE_DESCRIBE(RequestParameters, (), version, game, gameVersion, platform, userId, password, data)
};

/// The request of an operation that needs to know nothing.
struct EmptyParameter {
    ENGINE_DESCRIBE(EmptyParameter, ())
};

}  // namespace ZarvoNet
