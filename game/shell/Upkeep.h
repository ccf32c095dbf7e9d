#pragma once

#include "engine/core/Component.h"

/// What goes on behind the screens, whichever is open: what the player has is brought together with the
/// server, what he will want to see next is fetched, and he hears when nothing can be saved. It rests while
/// he races and while screens change, and makes a round after each such rest.
class Upkeep : public Engine::Component {
public:
    void OnFrame() override;

private:
    static bool isResting();
    void MakeRound();
    void TellWhenNothingIsSaved();

    bool hasRested = false;
    bool hasReadScreens = false;
    bool hasToldSo = false;   ///< that nothing can be saved
    double nextLook = 0;  ///< at what changes seldom, on Clock::unscaledTime
};
