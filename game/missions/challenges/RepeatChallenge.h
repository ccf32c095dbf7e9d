/*
 * Wraps an inner challenge that has to be completed several times and hands its icon through.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// A challenge several times in one race.
class RepeatChallenge : public TrackChallenge {
public:
    // Must be set before frames, events or a reset arrive, since it is used without a check for
    // null.
    std::unique_ptr<TrackChallenge> trackChallenge;
    int amount = 1;

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return trackChallenge->icon(); }
    std::string GetProgressText(float progress) const override;

    ENGINE_DESCRIBE(RepeatChallenge, (TrackChallenge), trackChallenge, amount)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override { trackChallenge->BeforeTrickDetection(frame); }
    void OnReset() override;

private:
    void CheckCompletion();

    int counter = 0;
};
