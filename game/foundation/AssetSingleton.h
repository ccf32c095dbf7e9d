#pragma once

#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/data/TypeName.h"

#include <memory>

/// An asset of which there is one, stored under the name of its class.
///
///     class ColorScheme : public AssetSingleton<ColorScheme> {
template <class T>
class AssetSingleton {
public:
    /// None when the asset is missing.
    static std::shared_ptr<T> Instance() {
        const std::string name = Engine::TypeName<T>();
        auto asset = Engine::Resources::Load<T>(name);
        if (!asset) Engine::Log::Error("[AssetSingleton] No instance of " + name + " found!");
        return asset;
    }
};
