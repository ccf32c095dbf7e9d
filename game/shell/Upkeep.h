#pragma once

#include "engine/core/Component.h"

/// What goes on behind the screens, whichever is open: what the player has is brought together with the
/// server, and what he will want to see next is fetched. It rests while he races and while screens change,
/// and makes a round after each such rest.
class Upkeep : public Engine::Component {
public:
    void OnFrame() override;

private:
    static bool isResting();
    void MakeRound();

    bool hasRested = false;
    bool hasReadScreens = false;
    double nextLook = 0;  ///< at what changes seldom, on Clock::unscaledTime
};
