#pragma once

/// Features that a build opens or keeps closed.
namespace BetaLogic {

inline constexpr bool isVersusEnabled = true;
inline constexpr bool areTeamsEnabled = false;

}  // namespace BetaLogic
