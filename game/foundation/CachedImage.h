#pragma once

#include "engine/core/Promise.h"
#include "game/foundation/FileUtil.h"

#include <functional>
#include <memory>
#include <string>

namespace Engine {
class Texture;
}

/// A picture of the web. It is kept in a file, and in memory while it is among the 20 that were used last;
/// both are shared by all who name the same address.
class CachedImage {
public:
    using TexturePointer = std::shared_ptr<Engine::Texture>;
    /// Brings the bytes that a web address leads to.
    using Transfer =
        std::function<Engine::Promise<std::string>(Engine::Component& listener, std::string url)>;

    /// A file that is older than `cacheSeconds` is shown, but fetched anew for the next time; 0 never uses
    /// one.
    CachedImage(std::string url, Utils::Path path, float cacheSeconds,
                Transfer transfer = Utils::FileUtil::LoadURL);

    /// All who ask while the picture is on its way share one transfer, and get it only if they still exist.
    Engine::Promise<TexturePointer> GetTexture2D(Engine::Component& listener) const;
    bool isLoading() const;

private:
    static Engine::Promise<TexturePointer> Load(Engine::Component& helper, CachedImage image);
    static Engine::Promise<TexturePointer> Download(Engine::Component& helper, CachedImage image);

    std::string url;
    Utils::Path path;
    float cacheSeconds;
    Transfer transfer;
};
