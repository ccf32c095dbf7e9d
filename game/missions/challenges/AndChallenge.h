/*
 * Declares a challenge that owns two others and is completed when both of them are.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Two challenges in one race.
class AndChallenge : public TrackChallenge {
public:
    // Both must be set: frames, events, resets and the icon go through them without a null test.
    std::unique_ptr<TrackChallenge> challenge1, challenge2;

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return challenge1->icon(); }
    std::string GetProgressText(float progress) const override;

    ENGINE_DESCRIBE(AndChallenge, (TrackChallenge), challenge1, challenge2)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override;

private:
    void CheckCompletion();
};
