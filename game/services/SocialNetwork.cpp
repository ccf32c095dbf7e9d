/*
 * Keeps the connected network in one slot, which callers fill through the returned reference.
 */
#include "game/services/SocialNetwork.h"

#include "engine/core/PerRun.h"

std::unique_ptr<SocialNetwork>& SocialNetwork::Current() {
    static Engine::PerRun<std::unique_ptr<SocialNetwork>> current;
    return *current;
}
