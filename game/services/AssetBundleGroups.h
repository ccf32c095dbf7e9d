#pragma once

#include "engine/data/Describe.h"

#include <memory>
#include <string>
#include <vector>

/// Parts of the game's content that can come later than the game itself.
enum class AssetBundleGroup {
    vital,  ///< what the first screen needs
    main,
    optional,
    all  ///< a group like the others
};
BOOST_DESCRIBE_ENUM(AssetBundleGroup, vital, main, optional, all)

/// Says which files and folders of `assets` belong to which group.
struct AssetBundleGroups {
    static constexpr std::string_view assetFiles = "data/*.json";
    static std::shared_ptr<AssetBundleGroups> LoadAsset(const std::string& file);

    struct BundleGroup {
        AssetBundleGroup group{};
        std::vector<std::string> keyList;
        ENGINE_DESCRIBE(BundleGroup, (), group, keyList)
    };
    std::vector<BundleGroup> assetBundleGroups;  ///< a group can have several

    /// Each key once, in the order of the list.
    std::vector<std::string> GetBundlesInGroup(AssetBundleGroup group) const;

    ENGINE_DESCRIBE(AssetBundleGroups, (), assetBundleGroups)
};
