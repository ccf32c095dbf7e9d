/*
 * Gives out pictures from memory, from a file or from the web, in that order. GetTexture2D looks
 * in the shared Memory, then joins a load that is under way or starts one; Load tries the file and
 * turns to Download, which also writes the file. A load that succeeds puts its picture into
 * `loaded`.
 */
#include "game/foundation/CachedImage.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "engine/draw/Texture.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <map>
#include <vector>

using Engine::Promise;

namespace {

using TexturePointer = CachedImage::TexturePointer;

struct Memory {
    static constexpr size_t maxLoadedTextures = 20;

    std::vector<std::pair<std::string, TexturePointer>> loaded;  // by address, the one used last at the end
    std::map<std::string, Promise<TexturePointer>> loading;      // by address

    TexturePointer Use(const std::string& url) {
        const auto found =
            std::find_if(loaded.begin(), loaded.end(), [&](const auto& entry) { return entry.first == url; });
        if (found == loaded.end()) return nullptr;
        // Moves the picture to the end and closes the gap, so the front is the one unused for
        // longest, which Keep drops.
        std::rotate(found, found + 1, loaded.end());
        return loaded.back().second;
    }
    // Expects an address that is not in `loaded` yet, as it doesn't look. GetTexture2D sees to
    // that: it starts a load only after Use found nothing, and one per address at a time.
    void Keep(const std::string& url, const TexturePointer& texture) {
        loaded.emplace_back(url, texture);
        if (loaded.size() > maxLoadedTextures) loaded.erase(loaded.begin());
    }
};

Memory& memory() {
    static Engine::PerRun<Memory> pictures;
    return *pictures;
}

TexturePointer CreateTexture2D(const std::string& bytes) {
    try {
        const auto texture = std::make_shared<Engine::Texture>(Engine::Image::Decode(bytes));
        texture->hasMipmaps = false;
        return texture;
    } catch (const Engine::FormatError& error) {
        throw Engine::FormatError("Failed to load image from data: " + std::string(error.what()));
    }
}

}  // namespace

CachedImage::CachedImage(std::string address, Utils::Path file, float seconds, Transfer webTransfer)
    : url(std::move(address)),
      path(std::move(file)),
      cacheSeconds(seconds),
      transfer(std::move(webTransfer)) {}

bool CachedImage::isLoading() const {
    return memory().loading.contains(url);
}

Promise<TexturePointer> CachedImage::GetTexture2D(Engine::Component& listener) const {
    if (const TexturePointer texture = memory().Use(url)) return Promise<TexturePointer>::Resolved(texture);
    const bool isFirst = !isLoading();
    // The application's helper carries the load, not the first listener, as others may come to
    // wait for it too.
    const auto load =
        isFirst ? Load(Engine::Application::Current().helper(), *this) : memory().loading.at(url);
    if (isFirst) {
        memory().loading.emplace(url, load);
        // The lambdas copy the address because this object may be gone by then. A failed load
        // leaves `loading` too, so the next request tries again.
        load.Done([address = url](const TexturePointer& texture) { memory().Keep(address, texture); })
            .Finally([address = url] { memory().loading.erase(address); });
    }
    return load.Then(listener, [](const TexturePointer& texture) { return texture; });
}

// Takes the image by value, so that the coroutine still has it after a wait, whatever became of
// the caller's object.
Promise<TexturePointer> CachedImage::Load(Engine::Component& helper, CachedImage image) {
    if (image.cacheSeconds > 0 && image.path.Exists()) {
        const Engine::DateTime stored = image.path.lastWriteTimeUtc();
        try {
            const TexturePointer texture =
                CreateTexture2D(co_await Utils::FileUtil::LoadFile(helper, image.path));
            // Not awaited: the old picture is returned now and goes into memory, while the new one
            // reaches only the file.
            if (Utils::TimeUtil::IsOlderThanSeconds(stored, image.cacheSeconds)) Download(helper, image);
            co_return texture;
        } catch (const std::exception& error) {
            Engine::Log::Warning("A stored picture is fetched anew: " + std::string(error.what()));
        }
    }
    co_return co_await Download(helper, image);
}

Promise<TexturePointer> CachedImage::Download(Engine::Component& helper, CachedImage image) {
    const std::string bytes = co_await image.transfer(helper, image.url);
    // Decoded before saving, so bytes that are no picture raise an error and don't replace the
    // stored file.
    const TexturePointer texture = CreateTexture2D(bytes);
    Utils::FileUtil::SaveFile(image.path, bytes);
    co_return texture;
}
