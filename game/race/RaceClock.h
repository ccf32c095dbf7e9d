#pragma once

/// The times of a race, in seconds since its start.
class RaceClock {
public:
    /// The race time: the sum of the fixed steps that were ridden. Snapshots, recordings and results go by
    /// it.
    float pausableTime = 0;
    /// Real time, which a pause does not stop.
    float unstoppableTime = 0;
    /// By the game's clock: stands while the game does, and goes on while only the race is halted.
    float freezableTime() const;

    void IncreasePausableTime(float deltaTime) { pausableTime += deltaTime; }
    void UpdateUnstoppableTime();

    void Reset() { Restore(0, 0); }
    /// Goes on from these times.
    void Restore(float newPausableTime, float newUnstoppableTime);

private:
    // When the race began, on the real clock and on that of the fixed steps.
    double realStart = 0, stepStart = 0;
};
