#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// A finish within some seconds, or so many ahead of the fastest opponent.
class FinishByTimeChallenge : public TrackChallenge {
public:
    float duration = 0;  ///< seconds
    bool isRelative = false;
    bool hasToWin = true;

    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return Icon::Wininlessthan; }
    std::string GetProgressText(float progress) const override { return progress < 1 ? "0/1" : "1/1"; }
    std::vector<std::string> parameters() const override;

    ENGINE_DESCRIBE(FinishByTimeChallenge, (TrackChallenge), duration, isRelative, hasToWin)
};
