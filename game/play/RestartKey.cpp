/*
 * Takes its key bindings from the restart action of the player input at each call.
 */
#include "game/play/RestartKey.h"

#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "game/race/PlayerInput.h"

ENGINE_TYPE(RestartKey)

std::vector<Engine::Binding> RestartKey::bindings() const {
    return Engine::Service<PlayerInput>().restart.bindings;
}
