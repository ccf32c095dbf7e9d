#pragma once

#include "game/foundation/StopWatch.h"

/// The times of a race, in seconds since its start.
class RaceClock {
public:
    /// The race time: the sum of the fixed steps that were ridden. Snapshots, recordings and results go by
    /// it.
    float pausableTime = 0;
    /// Real time, which a pause does not stop.
    float unstoppableTime = 0;

    void IncreasePausableTime(float deltaTime) { pausableTime += deltaTime; }
    void UpdateUnstoppableTime() { unstoppableTime = unstoppableWatch.time(); }

    void Reset() { Restore(0, 0); }
    /// Goes on from these times.
    void Restore(float newPausableTime, float newUnstoppableTime) {
        pausableTime = newPausableTime;
        unstoppableTime = newUnstoppableTime;
        unstoppableWatch.Restore(newUnstoppableTime);
    }

private:
    Utils::StopWatchRealTime unstoppableWatch;
};
