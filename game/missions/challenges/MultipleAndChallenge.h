/*
 * Joins a list of challenges into one, which owns them and shows the icon of the first.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Several challenges in one race; when one fails, all do.
class MultipleAndChallenge : public TrackChallenge {
public:
    std::vector<std::unique_ptr<TrackChallenge>> challenges;

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    // The list must hold at least one challenge here, as front() on an empty vector is undefined.
    Icon icon() const override { return challenges.front()->icon(); }
    std::string GetProgressText(float progress) const override;

    ENGINE_DESCRIBE(MultipleAndChallenge, (TrackChallenge), challenges)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override;

private:
    int completedChallenges() const;
    void CheckCompletion();
};
