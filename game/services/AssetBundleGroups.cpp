/*
 * Reads the table of content groups from JSON and collects the keys of one group.
 */
#include "game/services/AssetBundleGroups.h"

#include "engine/core/Files.h"
#include "engine/data/Json.h"

#include <algorithm>

std::shared_ptr<AssetBundleGroups> AssetBundleGroups::LoadAsset(const std::string& file) {
    return std::make_shared<AssetBundleGroups>(Engine::Json::Read<AssetBundleGroups>(Engine::ReadFile(file)));
}

std::vector<std::string> AssetBundleGroups::GetBundlesInGroup(AssetBundleGroup group) const {
    std::vector<std::string> keys;
    // Several entries can name the same group or key, so a key already collected is skipped and
    // its first place counts.
    for (const BundleGroup& entry : assetBundleGroups)
        for (const std::string& key : entry.keyList)
            if (entry.group == group && std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
    return keys;
}
