/*
 * Declares a challenge whose bar falls to zero on a crash and is full once it is completed.
 */
#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// To the finish without a crash.
class AvoidCrashChallenge : public TrackChallenge {
public:
    // True shows a full bar that a crash empties; false keeps it empty until the finish.
    bool startWithFullProgressBar = false;

    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return Icon::Avoidcrash; }
    std::string GetProgressText(float /*progress*/) const override { return ""; }

    ENGINE_DESCRIBE(AvoidCrashChallenge, (TrackChallenge), startWithFullProgressBar)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override { storedProgress = currentProgress = startWithFullProgressBar ? 1 : 0; }
    void OnSetCompleted() override { storedProgress = currentProgress = 1; }
};
