#pragma once

/// Hears from a TrickDetector what the player's racer does.
class TrickWatcher {
public:
    virtual ~TrickWatcher() = default;

    // Around everything that belongs to one frame.
    virtual void BeforeTrickDetection() {}
    virtual void AfterTrickDetection() {}

    virtual void OnCrossFinishLine() {}
    /// In every frame from the crash until he rides again.
    virtual void OnCrash() {}
    /// The number of completed laps has changed. It is -1 up to the start line, which is told at first.
    virtual void OnLap(int /*completedLaps*/) {}

    virtual void OnBackflipCompleted() {}
    virtual void OnFrontflipCompleted() {}

    // The following three tell of every frame and then of the end. All times are in seconds.

    /// On the rear wheel alone, for so long by now; the frame's own time is a part of it.
    virtual void OnWheelie(float /*wheelieTime*/, float /*frameTime*/) {}
    virtual void OnWheelieCompleted(float /*wheelieTime*/) {}
    /// On the front wheel alone.
    virtual void OnNosie(float /*nosieTime*/, float /*frameTime*/) {}
    virtual void OnNosieCompleted(float /*nosieTime*/) {}
    /// In the air; only what has come since the last frame.
    virtual void OnAirTime(float /*added*/) {}
    virtual void OnAirTimeCompleted(float /*airTime*/) {}
};
