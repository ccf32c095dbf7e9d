#pragma once

#include <string>
#include <string_view>

/// Which build this is.
namespace BuildInfo {

inline constexpr int majorGameVersion = 0, minorGameVersion = 5;
/// Rise with every build that a store gets.
inline constexpr int androidVersionCode = 1059, iOSBuildNumber = androidVersionCode;
/// All three, as players and the server read them.
inline const std::string version = std::to_string(majorGameVersion) + "." + std::to_string(minorGameVersion) +
                                   "." + std::to_string(androidVersionCode);
inline constexpr std::string_view branch = "release";

// How it is published: as a bundle from which the store makes packages, and with its content beside it.
inline constexpr bool buildAppBundle = true, uploadAssetBundles = true, overwriteAssetBundlesOnServer = false;
/// Of the content that can come later than the game. What was fetched for another one is not used.
inline constexpr std::string_view assetBundleVersion = "release-4";
/// Where that content is, on the game's server.
inline constexpr std::string_view bundleBaseUri = "assets/";

/// What whoever made the build calls it, in data/BuildManifest.json: {"buildNumber": "..."}. Without that
/// it is the version.
std::string buildNumber();

}  // namespace BuildInfo
