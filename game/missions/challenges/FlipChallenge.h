/*
 * Declares a challenge for a number of flips, with one count that is settled and one that a crash
 * can still undo.
 */
#pragma once

#include "game/missions/challenges/FlipCount.h"
#include "game/missions/challenges/LandedTrickChallenge.h"

/// So many flips in one race.
class FlipChallenge : public LandedTrickChallenge {
public:
    FlipCount::State state = FlipCount::State::Either;
    int amount = 1;
    int amount2 = 0;  ///< of frontflips, when both are asked for

    void Hear(const MissionEvent& event) override;
    Icon icon() const override;
    std::string GetProgressText(float progress) const override;
    std::vector<std::string> parameters() const override;

    ENGINE_DESCRIBE(FlipChallenge, (LandedTrickChallenge), state, amount, amount2)

protected:
    void OnReset() override;
    void OnVerifySuccess() override;

private:
    FlipCount nothingDone() const { return {.state = state, .amount = amount, .amount2 = amount2}; }
    void Count(bool isAsked);

    // OnReset gives them this challenge's kind and amounts; before that they hold the defaults of
    // FlipCount.
    FlipCount stored, current;
};
