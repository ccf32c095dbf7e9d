/*
 * Compares the finish that a run's header claims with the one in its recorded frames.
 */
#include "game/simulation/ReplayFinish.h"

#include <algorithm>
#include <cmath>

bool IsFinishTrue(const Replay& run) {
    constexpr float tolerance = 0.1f;  // seconds; there are some frames in it
    const auto finish = std::ranges::find(run.snapshots, true, &PlayerSnapshot::hasCrossedFinishLine);
    // Without a crossing frame the length of the recording counts instead: 59.95 passes for a
    // header that says 60.
    const float time = finish == run.snapshots.end() ? run.recordingLength() : finish->timestamp;
    return run.header.didFinish && run.header.finishTime > 0 &&
           std::abs(time - run.header.finishTime) <= tolerance;
}
