/*
 * Plays the game service with a name given by StandIn. Authenticate makes the local user from that
 * name, so it has to come after StandIn and is rejected while the name is empty.
 */
#include "game/services/GameServices.h"

#include "engine/core/PerRun.h"

namespace GameServices {
namespace {

struct State {
    std::string standIn;  // empty when there is no service
    std::optional<LocalUser> user;
};

Engine::PerRun<State> state;

}  // namespace

void StandIn(const std::string& name) {
    // A user who is already authenticated keeps the old name until the next Authenticate.
    state->standIn = name;
}

bool isAvailable() {
    return !state->standIn.empty();
}

const std::optional<LocalUser>& localUser() {
    return state->user;
}

Engine::Promise<> Authenticate() {
    if (!isAvailable()) return Engine::Promise<>::Rejected("There is no game service");
    state->user = LocalUser{state->standIn, state->standIn};
    return Engine::Promise<>::Resolved();
}

}  // namespace GameServices
