/*
 * Wraps another challenge and lets it count only in attempts that begin in the right place
 * relative to a stretch of track. Each frame is stored first, since every position test reads it,
 * and then goes to the inner challenge. Tricks and crashes reach that challenge only if an attempt
 * is running or can begin at that moment. After each frame hook and each event passed on,
 * CheckCompletion reads the inner state and completes, fails, continues or restarts the attempt.
 */
#include "game/missions/challenges/BoundsChallenge.h"

#include "engine/data/Type.h"
#include "game/missions/challenges/AirDurationChallenge.h"
#include "game/missions/challenges/RiderLeanDurationChallenge.h"

#include <algorithm>
#include <cmath>

ENGINE_TYPE(BoundsChallenge)

bool BoundsChallenge::IsAvoidAirtimeChallenge() const {
    // Only the directly wrapped challenge is looked at, not one nested deeper.
    const auto* airtime = dynamic_cast<const AirDurationChallenge*>(trackChallenge.get());
    return airtime && airtime->isAvoidType();
}

// --- Where

TrackChallenge::Stretch BoundsChallenge::BoundsOn(int lap, float lapLength) const {
    if (!repeatEveryLap) return {leftBound, rightBound};
    // The right bound is brought into the first lap and then moved on by whole laps. With laps of
    // 100 and bounds 90 to 110, lap 0 gives -10 to 10 and lap 1 gives 90 to 110.
    const float right =
        rightBound - std::floor(rightBound / lapLength) * lapLength + lapLength * static_cast<float>(lap);
    return {right - (rightBound - leftBound), right};
}

TrackChallenge::Stretch BoundsChallenge::GetLocalBounds() {
    const Stretch bounds = BoundsOn(currentLapIndex, track.lapLength);
    // A running attempt holds on to its lap's stretch even when the racer is past it. Otherwise
    // the index moves on, by one lap per call, so asking for the bounds can change state.
    if (isEvaluatingChallenge || track.playerX <= bounds.right || !HasLaterLap()) return bounds;
    return BoundsOn(++currentLapIndex, track.lapLength);
}

std::vector<TrackChallenge::Stretch> BoundsChallenge::stretches(const Frame& frame) const {
    // A stretch across the start line begins before 0 on the first lap, so it needs one more copy:
    // bounds 90 to 110 over 3 laps of 100 give four, the last from 290 to 310.
    const bool goesRoundStartLine = BoundsOn(0, frame.lapLength).left < 0;
    const int count = repeatEveryLap ? frame.laps + goesRoundStartLine : 1;
    std::vector<Stretch> all;
    for (int lap = 0; lap < count; ++lap) all.push_back(BoundsOn(lap, frame.lapLength));
    return all;
}

// The comparisons are strict: a racer exactly on a bound is not inside.
bool BoundsChallenge::Holds(BoundsRelation relation, const Stretch& bounds) const {
    const float x = track.playerX;
    switch (relation) {
        case BoundsRelation::LeftOfBounds:
            return x < bounds.left;
        case BoundsRelation::InsideBounds:
            return x > bounds.left && x < bounds.right;
        case BoundsRelation::RightOfBounds:
            return x > bounds.right;
        case BoundsRelation::LeftOrInsideOfBounds:
            return x < bounds.right;
        case BoundsRelation::RightOrInsideOfBounds:
            return x > bounds.left;
        default:
            return true;
    }
}

// --- What happens

void BoundsChallenge::OnBeforeTrickDetection(const Frame& frame) {
    track = frame;
    // A lean challenge sees no frame until an attempt has begun.
    if (dynamic_cast<RiderLeanDurationChallenge*>(trackChallenge.get()) && !BeginEvaluating()) return;
    trackChallenge->BeforeTrickDetection(frame);
    const Stretch bounds = GetLocalBounds();
    if (Holds(BoundsRelation::InsideBounds, bounds)) trackChallenge->OnInsideBounds();
    if (!Holds(mustStartAt, bounds))
        hasTouchedGroundInStartArea = false;
    else if (!frame.isAirborne)
        hasTouchedGroundInStartArea = true;
    CheckCompletion();
}

void BoundsChallenge::AfterTrickDetection(const Frame& frame) {
    trackChallenge->AfterTrickDetection(frame);
    CheckCompletion();
}

void BoundsChallenge::Hear(const MissionEvent& event) {
    using enum MissionEvent::Kind;
    // Relies on the order in which the event kinds are declared: a kind placed between these two
    // is treated as a trick.
    const bool isTrick = event.kind >= AirTime && event.kind <= FrontflipCompleted;
    // What begins elsewhere is none of this challenge's business.
    if ((isTrick || event.kind == Crash) && !BeginEvaluating()) return;
    trackChallenge->Hear(event);
    CheckCompletion();
}

bool BoundsChallenge::BeginEvaluating() {
    // Once begun, an attempt is not tested against the start conditions again until something ends
    // it.
    if (!isEvaluatingChallenge)
        isEvaluatingChallenge =
            Holds(mustStartAt, GetLocalBounds()) && (!mustStartFromGround || hasTouchedGroundInStartArea);
    return isEvaluatingChallenge;
}

void BoundsChallenge::CheckCompletion() {
    if (!isOpen()) return;
    if (trackChallenge->hasFailed) {
        hasFailed = true;
        isEvaluatingChallenge = false;
        return;
    }
    // Must come before HasLaterLap below, because it may move the lap index on.
    const Stretch bounds = GetLocalBounds();
    const bool hasPassed = Holds(BoundsRelation::RightOfBounds, bounds) && !HasLaterLap();
    if (!isEvaluatingChallenge) {
        // Past the last stretch with no attempt running, there is nothing left to try.
        if (hasPassed && !IsAvoidAirtimeChallenge()) Fail();
    } else if (trackChallenge->isPerformingTrick) {
        UpdateProgress(bounds);
    } else if (IsAvoidAirtimeChallenge()) {
        isCompleted = hasPassed;
        isEvaluatingChallenge = !isCompleted;
    } else if (Holds(mustCompleteAt, bounds) && currentProgress >= 1 &&
               trackChallenge->currentProgress >= 1) {
        currentProgress = storedProgress = 1;
        isCompleted = true;
        isEvaluatingChallenge = false;
    } else if (attemptStyle == AttemptStyle::MultipleAttemptsAcrossLevel) {
        // Ends the attempt without resetting the inner challenge, so what it has gathered carries
        // over to the next one.
        isEvaluatingChallenge = false;
        UpdateProgress(bounds);
    } else if (attemptStyle == AttemptStyle::OneAttemptPerLap || !Holds(mustCompleteAt, bounds) ||
               !Holds(mustStartAt, bounds)) {
        // Multiple attempts per lap come here only outside the start or completion area; within
        // both, the attempt runs on.
        SoftReset();
    }
}

void BoundsChallenge::UpdateProgress(const Stretch& bounds) {
    const bool isInside = track.playerX >= bounds.left && track.playerX <= bounds.right;
    const bool counts = allowProgressOutsideOfBounds || isInside;
    // Once more when the racer has left.
    if (!counts && !wasInsideBounds) return;
    wasInsideBounds = counts;
    const float share =
        scaleProgressWithBounds
            ? std::clamp((track.playerX - bounds.left) / (bounds.right - bounds.left), 0.0f, 1.0f)
            : 1;
    // In a stretch from 100 to 200, a racer at 150 has a share of 0.5, so an inner progress of 0.8
    // shows as 0.4.
    storedProgress = share * trackChallenge->storedProgress;
    currentProgress = share * trackChallenge->currentProgress;
}

void BoundsChallenge::Fail() {
    hasFailed = true;
    storedProgress = currentProgress = 0;
}

// Another attempt on the same lap.
void BoundsChallenge::SoftReset() {
    // OnReset goes back to lap 0, so the index is carried across it.
    const int lap = currentLapIndex;
    Reset();
    currentLapIndex = lap;
}

void BoundsChallenge::OnReset() {
    trackChallenge->Reset();
    currentLapIndex = 0;
    isEvaluatingChallenge = false;
}

TrackChallenge::Icon BoundsChallenge::icon() const {
    if (avoidTrackMaterial == TrackMaterial::Dirt) return Icon::Avoiddirt;
    if (avoidTrackMaterial == TrackMaterial::Sand) return Icon::Avoidsand;
    return trackChallenge->icon();
}
