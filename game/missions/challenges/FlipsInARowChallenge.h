#pragma once

#include "game/missions/challenges/LandedTrickChallenge.h"

/// A list of jumps, each with flips of its own. A jump without its flips starts it again.
class FlipsInARowChallenge : public LandedTrickChallenge {
public:
    enum class FlipType : int32_t { Back, Front, Any };
    BOOST_DESCRIBE_NESTED_ENUM(FlipType, Back, Front, Any)

    struct FlipInfo {
        FlipType flipType{};
        int flipsRequiredInOneJump = 1;

        ENGINE_DESCRIBE(FlipInfo, (), flipType, flipsRequiredInOneJump)
    };
    std::vector<FlipInfo> flips;

    void Hear(const MissionEvent& event) override;
    Icon icon() const override;
    std::string GetProgressText(float progress) const override;

    ENGINE_DESCRIBE(FlipsInARowChallenge, (LandedTrickChallenge), flips)

protected:
    void OnReset() override;

private:
    int totalFlipsRequired() const;
    bool finishedAllFlips() const { return totalFlipsCompleted >= totalFlipsRequired(); }
    const FlipInfo& currentFlip() const;
    void Count(FlipType type);
    void Land(float airTime);
    void CheckProgress();

    int totalFlipsCompleted = 0;
    size_t flipIndex = 0;
    int currentFlipCountThisJump = 0;
    int currentRequiredFlipsThisJump = 0;  ///< 0 until the first flip
};
