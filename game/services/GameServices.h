#pragma once

#include "engine/core/Promise.h"

#include <optional>
#include <string>

/// The service by which a device knows who plays on it, so that he finds his account again on any other one.
/// There is none on a computer. A stand-in takes its place for developers: `--player NAME` makes the
/// player NAME, and only a server on this machine believes it.
namespace GameServices {

struct LocalUser {
    std::string id;
    std::string name;
};

void StandIn(const std::string& name);

bool isAvailable();
/// None until he has been authenticated.
const std::optional<LocalUser>& localUser();
/// Asks the player to sign in to his device. Rejected with a text when he does not.
Engine::Promise<> Authenticate();

}  // namespace GameServices
