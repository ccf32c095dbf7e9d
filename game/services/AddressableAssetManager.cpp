/*
 * Downloads the bundles of an asset group that neither came with the game nor lie in the cache,
 * one after the other. DownloadDependencies marks the group's record and leaves the work to Fetch.
 * OnCreate has to run first, since it sets the groups and the address they use.
 */
#include "game/services/AddressableAssetManager.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/BuildInfo.h"
#include "game/foundation/FileUtil.h"

#include <algorithm>

using namespace Engine;

void AddressableAssetManager::OnCreate() {
    assetBundleGroups = Resources::Load<AssetBundleGroups>("AssetBundleGroups");
    contentAddress = Service<ZarvoNet::GlobalSettings>().serverUrl + std::string(BuildInfo::bundleBaseUri);
}

std::string AddressableAssetManager::PathOfDownload(const std::string& key) {
    // With the version as a directory, files fetched for another version are not found here.
    return GamePaths::cacheDir().AppendDir("Assets").unsafePath() / BuildInfo::assetBundleVersion / key;
}

Promise<> AddressableAssetManager::DownloadDependencies(Component& /*listener*/, AssetBundleGroup group) {
    AddressableAssetManager& manager = Service<AddressableAssetManager>();
    // A std::map does not move its elements, so the callbacks can keep this reference.
    GroupDownloadProgress& record = manager.GetDownloadProgress(group);
    if (record.isDownloadingAssets || record.hasDownloaded) return Promise<>::Resolved();
    manager.isDownloading = record.isDownloadingAssets = true;
    const Promise<> fetched = manager.Fetch(manager.assetBundleGroups->GetBundlesInGroup(group), group);
    fetched.Done(manager, [&record] { record.hasDownloaded = true; });
    fetched.Finally(manager,
                    [&manager, &record] { manager.isDownloading = record.isDownloadingAssets = false; });
    return fetched;
}

Promise<> AddressableAssetManager::Fetch(std::vector<std::string> keys, AssetBundleGroup group) {
    float& progress = GetDownloadProgress(group).progress;
    for (size_t i = 0; i < keys.size(); ++i) {
        const std::string& key = keys[i];
        const std::filesystem::path file = PathOfDownload(key);
        if (!exists(Application::Current().options.assetsFolder / key) && !exists(file)) {
            const std::string content = co_await Utils::FileUtil::LoadURL(*this, contentAddress + key);
            co_await Utils::FileUtil::SaveFile(Utils::Path::FromFilepath(file), content);
        }
        // With 4 keys the second gives 0.5; a new run after a failure starts at 0.25 again, and
        // max keeps 0.5.
        progress = std::max(progress, static_cast<float>(i + 1) / static_cast<float>(keys.size()));
    }
}
