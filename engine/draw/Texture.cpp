#include "engine/draw/Texture.h"

#include "engine/core/Files.h"

namespace Engine {

std::shared_ptr<Texture> Texture::LoadAsset(const std::string& file) {
    return std::make_shared<Texture>(Image::Decode(ReadFile(file)));
}

Image& Texture::Edit() {
    isSent = false;
    return pixels;
}

}  // namespace Engine
