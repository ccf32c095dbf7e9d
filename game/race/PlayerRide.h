#pragma once

#include "engine/math/Vector.h"
#include "game/race/PlayerMovement.h"

class Player;
class PlayerPhysics;

/// A racer on a bike of his own, which its physics moves. When he crashes he tumbles for a second and rides
/// on near the same place, up to the finish.
class PlayerRide : public PlayerMovement {
public:
    explicit PlayerRide(Player& racer);

    void Restart() override;
    void FixedTick() override;
    void SetBike(const Equipment::Bike& bike) override;
    void UpdateLevel(const Level& level) override;

    /// Puts a bike onto even ground at a place or behind it, where its rider can go on after a fall.
    static void PutBack(PlayerPhysics& physics, const Level& level, float fallX);

    /// There are places where he falls again at once, or is too slow for what lies ahead. Who does not get on
    /// from there is put back farther each time, or behind the wall that he does not get over.
    struct Falls {
        float farthest = 0;  ///< x
        int since = 0;       ///< without getting farther

        /// Counts a fall, and puts him back after it.
        void PutBack(PlayerPhysics& physics, const Level& level);
    };

private:
    void BrakeBeforeStartLine() const;
    void HandleCrash();
    void Respawn();
    void CheckFinish();
    void UpdateSnapshot();

    Player& player;
    PlayerPhysics& physics;
    Engine::Vector2 oldVelocity{0};      ///< of the bike, a step before that of the snapshot
    float distanceTraveledLastTick = 0;  ///< a step before that of the snapshot
    float timeSinceCrash = 0;            ///< seconds, while he tumbles
    bool canRespawnAfterCrash = true;    ///< until the finish
    Falls falls;
};
