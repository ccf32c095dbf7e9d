#pragma once

namespace Utils {

/// Measures seconds on a clock; a new one since the start of the program.
template <double (*Now)()>
class StopWatchOf {
public:
    float time() const { return static_cast<float>(Now() - referenceTime); }
    void Reset() { referenceTime = Now(); }
    /// Goes on from a time.
    void Restore(float time) { referenceTime = Now() - time; }

private:
    double referenceTime = 0;
};

double FixedStepTime();
double SampledRealTime();

/// On the clock of the fixed steps: stands while the game is paused.
using StopWatch = StopWatchOf<FixedStepTime>;
/// On real time as Chronos samples it: goes on while the game is paused.
using StopWatchRealTime = StopWatchOf<SampledRealTime>;

}  // namespace Utils
