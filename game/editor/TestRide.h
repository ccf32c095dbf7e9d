#pragma once

#include "game/simulation/PlayerPhysicsStatePool.h"
#include "game/simulation/Replay.h"

#include <memory>

namespace LevelEditor {

/// A recorded test ride.
struct TestRide {
    Replay replay;                     ///< its places are those on the board
    PlayerPhysicsStatePool states;     ///< to go on from any moment of it
    bool isWhole = false;              ///< from the gate to the finish
    bool isValidForPublishing = true;  ///< the track has not changed since
};

/// Where and how a test ride begins: behind the gate, if nothing else is said.
struct RideStart {
    float x = 0;                           ///< on the track, 0 for the gate
    std::shared_ptr<const TestRide> ride;  ///< goes on with this one, from a moment of it
    float time = 0;
    bool isFlying = false;  ///< in motion; it always stands behind the gate

    bool isAtGate() const { return !ride && x <= 0; }
};

}  // namespace LevelEditor
