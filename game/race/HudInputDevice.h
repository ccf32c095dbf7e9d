#pragma once

#include "engine/data/Service.h"

/// The buttons of an overlay as a game controller: they do whatever the player has bound to its parts. There
/// is none until somebody enables it.
class HudInputDevice : public Engine::Component {
public:
    static void Enable() { Engine::Service<HudInputDevice>(); }
    static HudInputDevice* instance() { return Engine::FindService<HudInputDevice>(); }

    // What is held.
    bool throttle = false;
    bool brake = false;
    bool leanLeft = false;
    bool leanRight = false;
    bool scrub = false;
    bool restart = false;
    bool pause = false;

    void ClearInputState();

    void OnFrame() override;
    void OnRemove() override;
};
