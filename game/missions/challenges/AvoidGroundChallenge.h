#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// Over a stretch of the track without touching it. A BoundsChallenge around it says which stretch.
class AvoidGroundChallenge : public TrackChallenge {
public:
    enum class FailCondition : int32_t { AnyWheelTouch, BothWheelsTouch, FrontWheelTouch, RearWheelTouch };
    BOOST_DESCRIBE_NESTED_ENUM(FailCondition, AnyWheelTouch, BothWheelsTouch, FrontWheelTouch, RearWheelTouch)

    FailCondition failCondition{};

    void Hear(const MissionEvent& event) override;
    void OnInsideBounds() override;
    Icon icon() const override { return Icon::Avoidtracksection; }
    std::string GetProgressText(float /*progress*/) const override { return ""; }

    ENGINE_DESCRIBE(AvoidGroundChallenge, (TrackChallenge), failCondition)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override { isTouchingGround = false; }
    void OnSetCompleted() override { storedProgress = currentProgress = 1; }

private:
    bool Touches(const Frame& frame) const;

    bool isTouchingGround = false;
    bool isInsideBounds = false;  ///< in the last frame
};
