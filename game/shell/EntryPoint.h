#pragma once

#include "engine/core/Promise.h"

/// Brings the program from its first frame to where the player can begin: it loads what everything else
/// relies on.
class EntryPoint : public Engine::Component {
public:
    void OnFirstFrame() override;

private:
    Engine::Promise<> Start();
    Engine::Promise<> LoadCredential();
};
