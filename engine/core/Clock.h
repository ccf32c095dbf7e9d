#pragma once

#include "engine/core/DateTime.h"

namespace Engine {

/// All time that the program knows. Within a frame the times of the frame stand still.
class Clock {
public:
    /// Length of a fixed step in seconds, and the same in single precision for those who compute in it.
    static constexpr double fixedStep = 1.0 / 60;
    static constexpr float fixedStepFloat = 0.016666668f;

    double timeScale = 1;          ///< 0 pauses the game: no fixed steps, scaled time stands still
    double frameTime = 0;          ///< scaled seconds of this frame
    double unscaledFrameTime = 0;  ///< real seconds of this frame
    double time = 0;               ///< scaled seconds since the start
    double unscaledTime = 0;       ///< real seconds since the start, counted up frame by frame
    /// Real seconds of this frame, but not more than an eye can follow: for screens that come and go.
    double steadyFrameTime = 0;
    double stepTime = 0;  ///< time of the current fixed step in seconds; stands at time scale 0
    /// How much of the way from the step before the last one to the last one is to be seen, 0 to 1. Drawing
    /// trails the steps, so that motion is even on every screen; in a run that is driven by hand it does not.
    double stepShare = 1;
    uint64_t frame = 0;  ///< number of the current frame, the first is 1

    /// Real seconds since the start at this very moment, untouched by pause and time scale; goes on while the
    /// machine sleeps.
    double realTime() const;
    /// The device's date and time.
    DateTime utcNow() const;

    /// From now on the clock moves only when it is told to: by the frames that are run, and by Advance. Two
    /// runs then see the same times.
    void DriveByHand(const DateTime& utcNow);
    /// Moves a clock that is driven by hand.
    void Advance(double seconds) { handTime += seconds; }
    bool isDrivenByHand() const { return isHandDriven; }

    Clock();

private:
    bool isHandDriven = false;
    double handTime = 0;
    DateTime handStart;  ///< the date at handTime 0
    double startTime = 0;
};

}  // namespace Engine
