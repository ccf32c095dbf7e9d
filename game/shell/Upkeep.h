#pragma once

#include "engine/core/Component.h"

/// What goes on behind the screens, whichever is open: what the player has is brought together with the
/// server, what he will want to see next is fetched, and he hears of trouble with his files. It rests while
/// he races and while screens change, and makes a round after each such rest.
class Upkeep : public Engine::Component {
public:
    void OnFrame() override;

private:
    static bool isResting();
    void MakeRound();
    void TellOfFiles();

    bool hasRested = false;
    bool hasReadScreens = false;
    bool hasToldOfUnsaved = false;
    int toldDamaged = 0;      ///< of how many damaged files the player has heard
    double nextTimeZone = 0;  ///< on Clock::unscaledTime
};
