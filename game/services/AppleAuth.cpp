/*
 * Keeps the one slot that callers both read and fill by reference.
 */
#include "game/services/AppleAuth.h"

#include "engine/core/PerRun.h"

std::unique_ptr<AppleAuth>& AppleAuth::Current() {
    static Engine::PerRun<std::unique_ptr<AppleAuth>> current;
    return *current;
}
