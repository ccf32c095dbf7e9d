/*
 * Holds an image that may be made on first use, and the chain of halved copies that is derived
 * from it.
 */
#include "engine/draw/Texture.h"

#include "engine/core/Application.h"
#include "engine/draw/gpu/GpuContext.h"

#include <utility>

namespace Engine {

std::shared_ptr<Texture> Texture::LoadAsset(const std::string& file) {
    auto texture = std::make_shared<Texture>(std::move(*Image::LoadAsset(file)));
    texture->Prepare();
    return texture;
}

void Texture::SetData(bool isData) {
    // Halving depends on this flag, so the old copies no longer fit.
    if (isData != holdsData) mipmaps.clear();
    holdsData = isData;
}

const Image& Texture::image() const {
    if (make) pixels = std::exchange(make, nullptr)();
    return pixels;
}

Image& Texture::Edit() {
    // Runs a pending make first, which would otherwise overwrite the edits later.
    image();
    isSent = false;
    mipmaps.clear();
    return pixels;
}

void Texture::Prepare() const {
    if (GpuContext::current != 0 || !Application::Current().options.isHeadless) MakeMipmaps();
}

void Texture::MakeMipmaps() const {
    if (!hasMipmaps || !mipmaps.empty()) return;
    // The pointer is renewed after each push_back, as growth may move the earlier copies.
    for (const Image* larger = &image(); larger->data().size() > 1; larger = &mipmaps.back())
        mipmaps.push_back(larger->Halved(holdsData));
}

}  // namespace Engine
