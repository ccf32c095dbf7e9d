#pragma once

#include <string>
#include <string_view>

/// Which build this is.
namespace BuildInfo {

inline constexpr std::string_view version = "0.5.1059";
inline constexpr std::string_view branch = "release";
/// Of the content that can come later than the game. What was fetched for another one is not used.
inline constexpr std::string_view assetBundleVersion = "release-4";

/// What whoever made the build calls it, in data/BuildManifest.json: {"buildNumber": "..."}. Without that
/// it is the version.
std::string buildNumber();

}  // namespace BuildInfo
