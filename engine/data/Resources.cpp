#include "engine/data/Resources.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"

#include <algorithm>
#include <map>
#include <typeindex>

namespace Engine::Resources {
namespace {

// Lives on the program's helper object, and so exactly as long as the program.
struct LoadedAssets : Component {
    std::map<std::pair<std::type_index, std::string>, std::shared_ptr<void>, std::less<>> assets;
};

std::string FileOf(std::string_view files, std::string_view path) {
    const size_t star = files.find('*');
    return std::string(files.substr(0, star)).append(path).append(files.substr(star + 1));
}

}  // namespace

std::shared_ptr<void> Load(const std::type_info& type, std::string_view files, std::string_view path,
                           Loader loader) {
    auto& assets = Application::Current().helper().object().FindOrAdd<LoadedAssets>().assets;
    const std::pair key{std::type_index(type), std::string(path)};
    if (const auto found = assets.find(key); found != assets.end()) return found->second;

    const auto file = Application::Current().options.assetsFolder / FileOf(files, path);
    if (!std::filesystem::is_regular_file(file)) return nullptr;
    auto asset = loader(file.string());
    assets.emplace(key, asset);
    return asset;
}

std::vector<std::string> List(std::string_view files, std::string_view folder) {
    const std::string prefix = FileOf(files.substr(0, files.find('*') + 1), "");
    const std::string suffix(files.substr(files.find('*') + 1));
    const auto root = Application::Current().options.assetsFolder / prefix;
    std::vector<std::string> paths;
    if (!std::filesystem::is_directory(root / folder)) return paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder)) {
        const std::string path = entry.path().lexically_relative(root).generic_string();
        if (entry.is_regular_file() && path.ends_with(suffix))
            paths.push_back(path.substr(0, path.size() - suffix.size()));
    }
    std::ranges::sort(paths);
    return paths;
}

}  // namespace Engine::Resources
