#pragma once

#include "engine/core/Promise.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Engine {

/// A class whose objects are read from the assets folder. It says where its files stand, "*" being the path
/// that the game uses, and reads one:
///     static constexpr std::string_view assetFiles = "textures/*.png";
///     static std::shared_ptr<Texture> LoadAsset(const std::string& file);
template <class T>
concept Asset = requires {
    T::assetFiles;
};

/// The program's read-only content. What has been loaded is kept for the run and shared by all who ask for
/// it.
namespace Resources {

using Loader = std::shared_ptr<void> (*)(const std::string& file);

std::shared_ptr<void> Load(const std::type_info& type, std::string_view files, std::string_view path,
                           Loader loader);
Promise<std::shared_ptr<void>> LoadSoon(const std::type_info& type, std::string files, std::string path,
                                        Loader loader);
bool Exists(std::string_view files, std::string_view path);
std::vector<std::string> List(std::string_view files, std::string_view folder);

/// The asset at a path such as "Menu/Menus/MainMenu"; none when there is none of this type.
template <Asset T>
std::shared_ptr<T> Load(std::string_view path) {
    return std::static_pointer_cast<T>(
        Load(typeid(T), T::assetFiles, path,
             [](const std::string& file) -> std::shared_ptr<void> { return T::LoadAsset(file); }));
}

/// The same without holding up a frame: another thread reads the file. So it is only for assets that are made
/// of their file alone. A fast run reads it at once.
template <Asset T>
Promise<std::shared_ptr<T>> LoadSoon(std::string_view path) {
    return LoadSoon(typeid(T), std::string(T::assetFiles), std::string(path),
                    [](const std::string& file) -> std::shared_ptr<void> { return T::LoadAsset(file); })
        .Then([](const std::shared_ptr<void>& asset) { return std::static_pointer_cast<T>(asset); });
}

template <Asset T>
bool Exists(std::string_view path) {
    return Exists(T::assetFiles, path);
}

/// All assets of a type in a folder and the folders in it, by the order of their paths.
template <Asset T>
std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder) {
    std::vector<std::shared_ptr<T>> all;
    for (const std::string& path : List(T::assetFiles, folder)) all.push_back(Load<T>(path));
    return all;
}

}  // namespace Resources
}  // namespace Engine
