/*
 * Sets which lean counts, and whether it counts on the ground, in the air or in both.
 */
#pragma once

#include "game/missions/challenges/HeldTrickChallenge.h"

/// Some seconds of leaning to one side.
class RiderLeanDurationChallenge : public HeldTrickChallenge {
public:
    enum class ProgressType : int32_t { Both, OnGround, InAir };
    BOOST_DESCRIBE_NESTED_ENUM(ProgressType, Both, OnGround, InAir)

    Gyro::Leaning leanType = Gyro::Leaning::Left;
    // The braces give Both, whose value is 0, so by default the place does not matter.
    ProgressType progressType{};

    Icon icon() const override { return leanType == Gyro::Leaning::Left ? Icon::Leanleft : Icon::Leanright; }

    ENGINE_DESCRIBE(RiderLeanDurationChallenge, (HeldTrickChallenge), leanType, progressType)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
};
