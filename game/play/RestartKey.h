#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// Beside a button that begins a race anew: the key that does so in a race presses it, as long as a finger
/// could.
class RestartKey : public Engine::Component {
public:
    void OnFrame() override;

    ENGINE_DESCRIBE(RestartKey, (Engine::Component))
};
