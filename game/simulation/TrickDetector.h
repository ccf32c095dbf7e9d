#pragma once

class PlayerPhysics;
class TrickWatcher;
struct PlayerSnapshot;

/// Recognises flips, wheelies, nose wheelies and air time, and tells them, the laps, the crashes and the
/// finish to a watcher. Flips count in the player's statistics. The race mode asks it once in every frame of
/// a race.
class TrickDetector {
public:
    explicit TrickDetector(TrickWatcher& watcher) : watcher(&watcher) {}

    /// Looks at the player's racer. After the finish nothing is told until the next Reset.
    void CheckForTricks(const PlayerPhysics& physics, const PlayerSnapshot& snapshot, float frameTime);
    /// Forgets everything, for a new start.
    void Reset() { *this = TrickDetector(*watcher); }

private:
    void CheckWheelies(const PlayerPhysics& physics, float frameTime);
    void CheckFlips(float bikeAngle);
    void CheckAirTime(const PlayerPhysics& physics);

    TrickWatcher* watcher;
    bool hasCrossedFinishLine = false;
    int lastLap = 0;
    // What is under way; 0 is none.
    float backflipAngle = 0;  ///< degrees
    float frontflipAngle = 0;
    float wheelieTime = 0;  ///< seconds
    float nosieTime = 0;
    float airTime = 0;
};
