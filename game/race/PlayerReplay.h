#pragma once

#include "game/race/PlayerMovement.h"

class Player;

/// A racer who plays back the run that he has been given.
class PlayerReplay : public PlayerMovement {
public:
    explicit PlayerReplay(Player& racer) : player(racer) {}

    void Restart() override;
    void FixedTick() override;

private:
    Player& player;
};
