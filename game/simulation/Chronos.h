#pragma once

/// Real time as everybody within one fixed step sees it.
struct Chronos {
    /// Real seconds since the program started, as sampled last.
    static double timeSinceStartup;

    /// Samples the clock; the race mode does it at the start of each fixed step.
    static void UpdateTime();
};
