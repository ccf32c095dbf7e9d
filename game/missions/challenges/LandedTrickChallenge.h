#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Something that is done in the air and counts when it is landed.
class LandedTrickChallenge : public TrackChallenge {
public:
    void Hear(const MissionEvent& event) override;

    ENGINE_DESCRIBE(LandedTrickChallenge, (TrackChallenge))

protected:
    void OnVerifySuccess() override;
    bool canVerify() const override { return hasLanded; }

    bool hasLanded = false;
};
