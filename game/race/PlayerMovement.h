#pragma once

#include "game/economy/records/Equipment.h"

class Level;

/// How a racer gets from one step to the next: he rides, or plays back a run.
class PlayerMovement {
public:
    using Equipment = ZarvoNet::Qrux::UserData::Equipment;

    virtual ~PlayerMovement() = default;

    /// Puts him behind the start line for a new run.
    virtual void Restart() = 0;
    /// Once in every fixed step. Makes his new snapshot last.
    virtual void FixedTick() = 0;

    virtual bool canCrash() const { return true; }
    /// How the bike rides changes with the next restart.
    virtual void SetBike(const Equipment::Bike& /*bike*/) {}
    virtual void UpdateLevel(const Level& /*level*/) {}
};
