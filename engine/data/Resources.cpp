/*
 * Makes a file name from a type's pattern and a path, has the loader read it and keeps the asset
 * by type and path. Load does so at once; LoadSoon has another thread read and then fills the same
 * cache. Requests for an asset that is still being read share one promise.
 */
#include "engine/data/Resources.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/data/Service.h"

#include <algorithm>
#include <map>
#include <typeindex>

namespace Engine::Resources {
namespace {

// Lives on the program's helper object, and so exactly as long as the program.
struct LoadedAssets : Component {
    using Key = std::pair<std::type_index, std::string>;
    std::map<Key, std::shared_ptr<void>, std::less<>> assets;
    std::map<Key, Promise<std::shared_ptr<void>>> coming;
};

std::filesystem::path FileOf(std::string_view files, std::string_view path) {
    const size_t star = files.find('*');
    return Application::Current().options.assetsFolder /
           std::string(files.substr(0, star)).append(path).append(files.substr(star + 1));
}

}  // namespace

std::shared_ptr<void> Load(const std::type_info& type, std::string_view files, std::string_view path,
                           Loader loader) {
    auto& assets = Service<LoadedAssets>().assets;
    const std::pair key{std::type_index(type), std::string(path)};
    if (const auto found = assets.find(key); found != assets.end()) return found->second;

    // A missing file is not remembered, so a later call looks for it again.
    if (!Exists(files, path)) return nullptr;
    auto asset = loader(FileOf(files, path).string());
    assets.emplace(key, asset);
    return asset;
}

namespace {

Promise<std::shared_ptr<void>> ReadInBackground(LoadedAssets& loaded, LoadedAssets::Key key, std::string file,
                                                Loader loader) {
    // The thread gets its own copies of the file name and loader and leaves the maps alone.
    const Promise<std::shared_ptr<void>> reading =
        InBackground(loaded, [file, loader] { return loader(file); });
    const std::shared_ptr<void> asset = co_await reading;
    // Somebody may have needed it sooner.
    co_return loaded.assets.emplace(key, asset).first->second;
}

}  // namespace

Promise<std::shared_ptr<void>> LoadSoon(const std::type_info& type, std::string files, std::string path,
                                        Loader loader) {
    using Result = Promise<std::shared_ptr<void>>;
    auto& loaded = Service<LoadedAssets>();
    const LoadedAssets::Key key{std::type_index(type), path};
    if (const auto found = loaded.coming.find(key); found != loaded.coming.end()) return found->second;
    // An asset that is missing or loaded already needs no thread: Load answers at once, with null
    // for a missing one.
    if (Application::Current().options.isFast || loaded.assets.contains(key) || !Exists(files, path))
        return Result::Resolved(Load(type, files, path, loader));
    const Result reading = ReadInBackground(loaded, key, FileOf(files, path).string(), loader);
    if (reading.isPending()) {
        // The entry has to be there before Finally is called, which takes it out when the reading
        // ends; from then on the cache answers.
        loaded.coming.emplace(key, reading);
        reading.Finally(loaded, [&loaded, key] { loaded.coming.erase(key); });
    }
    return reading;
}

bool Exists(std::string_view files, std::string_view path) {
    return std::filesystem::is_regular_file(FileOf(files, path));
}

// Gives paths as Load takes them: "textures/Menu/Logo.png" is listed as "Menu/Logo". A folder that
// does not exist gives an empty list.
std::vector<std::string> List(std::string_view files, std::string_view folder) {
    const size_t star = files.find('*');
    const std::string_view ending = files.substr(star + 1);
    // The pattern is cut behind its star, so FileOf adds no ending and gives the folder itself.
    const auto root = FileOf(files.substr(0, star + 1), "");
    std::vector<std::string> paths;
    if (!std::filesystem::is_directory(root / folder)) return paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root / folder)) {
        std::string path = entry.path().lexically_relative(root).generic_string();
        if (!entry.is_regular_file() || !path.ends_with(ending)) continue;
        path.resize(path.size() - ending.size());
        paths.push_back(std::move(path));
    }
    // Directories are walked in no particular order.
    std::ranges::sort(paths);
    return paths;
}

}  // namespace Engine::Resources
