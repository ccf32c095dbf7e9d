#pragma once

#include "engine/ui/Shortcut.h"

/// Beside a button that begins a race anew: the key that does so in a race presses it.
class RestartKey : public Engine::Shortcut {
public:
    std::vector<Engine::Binding> bindings() const override;

    ENGINE_DESCRIBE(RestartKey, (Engine::Shortcut))
};
