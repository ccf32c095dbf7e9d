#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// So much time in the air, or less than that.
class AirDurationChallenge : public TrackChallenge {
public:
    enum class Goal : int32_t { Reach, Avoid };
    BOOST_DESCRIBE_NESTED_ENUM(Goal, Reach, Avoid)
    enum class Scope : int32_t {
        Total,   ///< in the whole race
        Current  ///< in one jump
    };
    BOOST_DESCRIBE_NESTED_ENUM(Scope, Total, Current)

    float duration = 0;  ///< seconds
    Goal goal{};
    Scope scope{};

    bool isAvoidType() const { return goal == Goal::Avoid; }

    void Hear(const MissionEvent& event) override;
    Icon icon() const override { return isAvoidType() ? Icon::Stayonground : Icon::Airtime; }
    std::string GetProgressText(float progress) const override;
    std::vector<std::string> parameters() const override;

    ENGINE_DESCRIBE(AirDurationChallenge, (TrackChallenge), duration, goal, scope)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override { timer = 0; }
    void OnSetCompleted() override;

private:
    void Fly(float seconds);
    void Land();
    void Fall();
    float progress() const;

    float timer = 0;  ///< seconds in the air that count
    bool hasCrashed = false;
    bool hasJustRespawned = false;
};
