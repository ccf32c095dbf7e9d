/*
 * Wraps an inner challenge and ties it to laps, handing its icon and parameters through unchanged.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// A challenge within one lap, or on every lap.
class LapChallenge : public TrackChallenge {
public:
    enum class Goal : int32_t { EveryLap, SameLap };
    BOOST_DESCRIBE_NESTED_ENUM(Goal, EveryLap, SameLap)

    std::unique_ptr<TrackChallenge> trackChallenge;
    // The braces give EveryLap, whose value is 0.
    Goal goal{};

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return trackChallenge->icon(); }
    std::string GetProgressText(float progress) const override;
    std::vector<std::string> parameters() const override { return trackChallenge->parameters(); }

    ENGINE_DESCRIBE(LapChallenge, (TrackChallenge), trackChallenge, goal)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override;

private:
    /// Every lap counts once.
    bool IsOnRightLap() const { return currentLap == completedLaps; }
    void BeginLap(const MissionEvent& event);
    void CheckCompletion();

    int totalLaps = 1;
    int currentLap = 0;
    // With EveryLap this is the number of successes and also the lap, counted from 0, that must
    // bring the next one; with SameLap, BeginLap sets it to the current lap.
    int completedLaps = 0;
};
