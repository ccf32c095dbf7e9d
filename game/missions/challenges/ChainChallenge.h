/*
 * Declares a challenge that owns an ordered list of others and keeps the place reached in it.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Several challenges one after the other, without touching the ground with both wheels in between.
class ChainChallenge : public TrackChallenge {
public:
    std::vector<std::unique_ptr<TrackChallenge>> challenges;

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    void OnInsideBounds() override;
    Icon icon() const override { return Icon::Trickcombo; }
    std::string GetProgressText(float progress) const override;

    ENGINE_DESCRIBE(ChainChallenge, (TrackChallenge), challenges)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override;

private:
    // Needs at least one link. The index grows only while a later link exists, so it stays within
    // the list.
    TrackChallenge& currentChallenge() const { return *challenges[currentChallengeIndex]; }
    bool isLastChallenge() const { return currentChallengeIndex + 1 == challenges.size(); }
    void CheckCompletion();

    size_t currentChallengeIndex = 0;
    // Tells a link that is still awaited from one whose trick has ended too early.
    bool hasCurrentChallengeStarted = false;
    bool isTouchingGround = false;  ///< with both wheels
};
