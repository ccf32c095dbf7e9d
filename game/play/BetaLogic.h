#pragma once

/// Features that this build opens or keeps closed, and who has cheated with those for developers.
namespace BetaLogic {

inline constexpr bool isRelease = true;
inline constexpr bool isBetaOrRelease = true;
inline constexpr bool isVersusEnabled = true;
inline constexpr bool isTrackEditorEnabled = false;
inline constexpr bool areTeamsEnabled = false;
inline constexpr bool isCheatDebugSettingsEnabled = false;
inline constexpr bool isAdvancedDebugSettingsEnabled = false;
inline constexpr bool areAlphaDebugButtonsEnabled = false;
inline constexpr bool areBetaDebugButtonsEnabled = false;

/// Tells the player that a feature is locked. Always true: its caller leaves the feature out.
bool RestrictBeta();

/// Whether a developer setting alters the results of races, or did so once for this player.
bool isCheating();
/// Remembers it for good.
void MarkAsCheating();

}  // namespace BetaLogic
