/*
 * Checks that the build number falls back to a built-in one without a manifest, and that a
 * manifest written later counts at the next call.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/foundation/BuildInfo.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(BuildInfo, WhoMadeTheBuildMayNumberIt) {
    const TemporaryFolder assets;
    const Engine::Application application({.assetsFolder = assets.path});
    EXPECT_EQ(BuildInfo::buildNumber(), "0.5.1059");
    Engine::ReplaceFile(assets.path / "data/BuildManifest.json", R"({"buildNumber": "2071"})");
    EXPECT_EQ(BuildInfo::buildNumber(), "2071");
}
