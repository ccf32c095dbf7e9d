/*
 * Measures time on one wheel from events, with state choosing the wheel for both the events and
 * the icon.
 */
#pragma once

#include "game/missions/challenges/HeldTrickChallenge.h"

/// Some seconds on one wheel.
class WheelieDurationChallenge : public HeldTrickChallenge {
public:
    // Rear comes first, so state{} begins as Rear.
    enum class State : int32_t { Rear, Front };
    BOOST_DESCRIBE_NESTED_ENUM(State, Rear, Front)

    State state{};  ///< the wheel

    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return state == State::Front ? Icon::Frontwheelie : Icon::Rearwheelie; }

    ENGINE_DESCRIBE(WheelieDurationChallenge, (HeldTrickChallenge), state)
};
