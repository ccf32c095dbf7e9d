#pragma once

#include "game/missions/challenges/TrackChallenge.h"

/// A challenge that belongs to a stretch of the track: it says where an attempt begins and where it must be
/// done.
class BoundsChallenge : public TrackChallenge {
public:
    /// Where the racer is.
    enum class BoundsRelation : int32_t {
        Anywhere,
        LeftOfBounds,
        InsideBounds,
        RightOfBounds,
        LeftOrInsideOfBounds,
        RightOrInsideOfBounds
    };
    BOOST_DESCRIBE_NESTED_ENUM(BoundsRelation, Anywhere, LeftOfBounds, InsideBounds, RightOfBounds,
                               LeftOrInsideOfBounds, RightOrInsideOfBounds)
    enum class AttemptStyle : int32_t {
        OneAttemptPerLap,
        MultipleAttemptsPerLap,
        MultipleAttemptsAcrossLevel
    };
    BOOST_DESCRIBE_NESTED_ENUM(AttemptStyle, OneAttemptPerLap, MultipleAttemptsPerLap,
                               MultipleAttemptsAcrossLevel)
    /// The surface that the icon shows.
    enum class TrackMaterial : int32_t { Void, Dirt, Sand };
    BOOST_DESCRIBE_NESTED_ENUM(TrackMaterial, Void, Dirt, Sand)

    std::unique_ptr<TrackChallenge> trackChallenge;
    float leftBound = 0;  ///< metres from the start line
    float rightBound = 0;
    BoundsRelation mustStartAt{};
    BoundsRelation mustCompleteAt{};
    AttemptStyle attemptStyle{};
    bool repeatEveryLap = false;
    bool scaleProgressWithBounds = false;
    bool allowProgressOutsideOfBounds = false;
    bool mustStartFromGround = false;
    TrackMaterial avoidTrackMaterial{};

    void AfterTrickDetection(const Frame& frame) override;
    void Hear(const MissionEvent& event) override;
    Icon icon() const override;
    std::string GetProgressText(float /*progress*/) const override { return ""; }
    std::vector<std::string> parameters() const override { return trackChallenge->parameters(); }
    std::vector<Stretch> stretches(const Frame& track) const override;

    ENGINE_DESCRIBE(BoundsChallenge, (TrackChallenge), trackChallenge, leftBound, rightBound, mustStartAt,
                    mustCompleteAt, attemptStyle, repeatEveryLap, scaleProgressWithBounds,
                    allowProgressOutsideOfBounds, mustStartFromGround, avoidTrackMaterial)

protected:
    void OnBeforeTrickDetection(const Frame& frame) override;
    void OnReset() override;

private:
    /// That of a lap, counted from 0.
    Stretch BoundsOn(int lap, float lapLength) const;
    /// That of the lap that counts now.
    Stretch GetLocalBounds();
    bool Holds(BoundsRelation relation, const Stretch& bounds) const;
    bool HasLaterLap() const { return repeatEveryLap && currentLapIndex + 1 < track.laps; }
    bool IsAvoidAirtimeChallenge() const;

    bool BeginEvaluating();
    void CheckCompletion();
    void UpdateProgress(const Stretch& bounds);
    void Fail();
    void SoftReset();

    Frame track;  ///< the last one
    int currentLapIndex = 0;
    bool isEvaluatingChallenge = false;
    bool wasInsideBounds = false;
    bool hasTouchedGroundInStartArea = false;
};
