#pragma once

/// What a race does with whoever rides beyond its ends, or falls. The RunRules go by the same.
namespace RaceBounds {

inline constexpr float farthestBack = 70;     ///< metres behind the start line; nobody rolls back farther
inline constexpr float runOut = 120;          ///< metres from the finish line to a barrier
inline constexpr float secondsAsRagdoll = 1;  ///< from a crash until he rides again

}  // namespace RaceBounds
