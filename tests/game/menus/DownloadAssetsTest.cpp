/*
 * Tests the wait for a group of assets that is partly missing. A local web server answers 404
 * until hasIt is set, so that the same wait can be given up, fail, be tried again and succeed.
 * Frames have to be run in between, as the downloads and the menu move on with the application.
 */
#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "engine/input/Keys.h"
#include "game/menus/DownloadAssets.h"
#include "tests/TemporaryFolder.h"
#include "tests/WebServer.h"
#include "tests/flows/Hand.h"

#include <atomic>

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// A group of which a part did not come with the game. The server has it from some moment on.
class Downloads : public testing::Test {
protected:
    Downloads() {
        AddressableAssetManager& manager = Service<AddressableAssetManager>();
        manager.contentAddress = server.address();
        manager.assetBundleGroups = std::make_shared<AssetBundleGroups>();
        manager.assetBundleGroups->assetBundleGroups = {
            {AssetBundleGroup::main, {"textures/Grain.png", "textures/Late.png", "textures/Grain.png"}}};
    }
    // The limit of 1000 frames turns a wait without end into a failed test.
    void RunUntil(const auto& condition) {
        for (int i = 0; i < 1000 && !condition(); ++i) application.RunFrame();
        EXPECT_TRUE(condition());
    }

    TemporaryFolder folder;
    Application application{{.dataFolder = folder.path}};
    // Atomic, as the test sets it while the server may be reading it, and declared before the
    // server whose answers depend on it.
    std::atomic<bool> hasIt = false;
    WebServer server{[this](const WebServer::Request&) {
        return hasIt ? WebServer::Answer{"picture"} : WebServer::Answer{"", 404};
    }};
};

}  // namespace

TEST_F(Downloads, FailAreTriedAgainAndSucceed) {
    const auto wait = [&] {
        return DownloadAssets::EnsureDownloadCompleted(application.helper(), AssetBundleGroup::main);
    };
    const auto canceled = wait();
    application.RunFor(0.5);
    Keys::Press(Key::Escape);  // going back is giving up
    RunUntil([&] { return canceled.isRejected(); });
    application.RunFor(0.5);

    const auto waited = wait();
    RunUntil([&] { return DownloadAssets::current() && !Service<AddressableAssetManager>().isDownloading; });
    application.RunFor(0.5);
    hasIt = true;
    Hand::Click("Error/Retry");
    RunUntil([&] { return waited.isResolved(); });
    EXPECT_EQ(Service<AddressableAssetManager>().GetDownloadProgress(AssetBundleGroup::main).progress, 1);
    EXPECT_TRUE(wait().isResolved());
    // One request each for the wait that was given up, the failed one and the retry. The last wait
    // asks for nothing, as everything is there.
    EXPECT_EQ(server.requests().size(), 3u);
}
