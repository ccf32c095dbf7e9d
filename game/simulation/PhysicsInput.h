#pragma once

/// The controls of one physics step.
struct PhysicsInput {
    bool throttle = false;
    bool brake = false;
    bool leanLeft = false;
    bool leanRight = false;
    bool scrub = false;   ///< without effect
    bool rocket = false;  ///< without effect
    bool go = false;      ///< switches the automatic throttle on
};
