#pragma once

#include "game/missions/challenges/LandedTrickChallenge.h"

/// So many flips, with never more than a second from a landing to the next one.
class MultiFlipChallenge : public LandedTrickChallenge {
public:
    enum class State : int32_t { Backflips, Frontflips, Either };
    BOOST_DESCRIBE_NESTED_ENUM(State, Backflips, Frontflips, Either)

    State state = State::Either;
    int consecutiveAmount = 1;

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return state == State::Frontflips ? Icon::Frontflip : Icon::Backflip; }
    std::string GetProgressText(float progress) const override;
    std::vector<std::string> parameters() const override { return {std::to_string(consecutiveAmount)}; }

    ENGINE_DESCRIBE(MultiFlipChallenge, (LandedTrickChallenge), state, consecutiveAmount)

protected:
    void OnReset() override;

private:
    void Count();

    int amountCompleted = 0;
    bool hasStarted = false;  ///< a flip has counted in this jump
    bool isFailing = false;
    float failTimer = 0;  ///< seconds since the landing
};
