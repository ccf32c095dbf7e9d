#pragma once

#include "game/race/PlayerMovement.h"

class Player;
class PlayerPhysicsVesk;

/// A racer on a bike that somebody else moves, by the PlayerPhysicsVesk below his object. He has no finish.
class PlayerRideVesk : public PlayerMovement {
public:
    explicit PlayerRideVesk(Player& racer);

    void Restart() override;
    void FixedTick() override;
    bool canCrash() const override { return false; }

private:
    Player& player;
    PlayerPhysicsVesk& physics;
};
