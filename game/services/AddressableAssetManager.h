#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Resources.h"
#include "engine/draw/Image.h"
#include "engine/draw/Model.h"
#include "game/services/AssetBundleGroups.h"

#include <map>

/// Fetches content that did not come with the game, and loads single assets wherever they are.
class AddressableAssetManager : public Engine::Component {
public:
    struct GroupDownloadProgress {
        bool hasDownloaded = false;
        float progress = 0;  ///< 0 to 1; it never falls
        bool isDownloadingAssets = false;
    };

    std::shared_ptr<AssetBundleGroups> assetBundleGroups;
    std::string contentAddress;  ///< of the server that has what is missing
    bool isDownloading = false;

    GroupDownloadProgress& GetDownloadProgress(AssetBundleGroup group) { return downloadProgresses[group]; }
    bool hasDownloadedVitalAssets() { return GetDownloadProgress(AssetBundleGroup::vital).hasDownloaded; }
    bool hasDownloadedMainAssets() { return GetDownloadProgress(AssetBundleGroup::main).hasDownloaded; }
    bool hasDownloadedOptionalAssets() {
        return GetDownloadProgress(AssetBundleGroup::optional).hasDownloaded;
    }

    /// Fetches what is missing of a group. Resolves at once while somebody else does so: ask the group
    /// whether it is there, or DownloadAssets to wait for it.
    static Engine::Promise<> DownloadDependencies(Engine::Component& listener, AssetBundleGroup group);

    /// An asset by the path that Resources takes, too. Rejected with a text when it is nowhere.
    template <Engine::Asset T>
    static Engine::Promise<std::shared_ptr<T>> LoadAsset(Engine::Component& /*listener*/,
                                                         const std::string& key) {
        using Result = Engine::Promise<std::shared_ptr<T>>;
        if constexpr (std::same_as<T, Engine::Image> || std::same_as<T, Engine::ModelShapes>)
            if (Engine::Resources::Exists<T>(key)) return Engine::Resources::LoadSoon<T>(key);
        try {
            if (const auto shipped = Engine::Resources::Load<T>(key)) return Result::Resolved(shipped);
            std::string file(T::assetFiles);
            file = PathOfDownload(file.replace(file.find('*'), 1, key));
            if (std::filesystem::is_regular_file(file)) return Result::Resolved(T::LoadAsset(file));
        } catch (const std::exception& error) {
            return Result::Rejected(std::string(error.what()));
        }
        return Result::Rejected("There is no asset " + key);
    }

    void OnCreate() override;

private:
    static std::string PathOfDownload(const std::string& key);
    Engine::Promise<> Fetch(std::vector<std::string> keys, AssetBundleGroup group);

    std::map<AssetBundleGroup, GroupDownloadProgress> downloadProgresses;
};
