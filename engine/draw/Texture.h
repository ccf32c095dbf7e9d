#pragma once

#include "engine/draw/GpuCopy.h"
#include "engine/draw/Image.h"

#include <functional>
#include <memory>
#include <string>

namespace Engine {

/// A picture as materials use it.
class Texture {
public:
    static constexpr std::string_view assetFiles = Image::assetFiles;
    static std::shared_ptr<Texture> LoadAsset(const std::string& file);

    explicit Texture(Image content = Image(1, 1, {255, 255, 255, 255})) : pixels(std::move(content)) {}
    /// Its image is made when somebody first asks for it.
    explicit Texture(std::function<Image()> function) : make(std::move(function)) {}

    bool repeats = false;    ///< goes on beyond its edges; else its outermost pixels do
    bool hasMipmaps = true;  ///< stays calm when it is drawn much smaller

    /// Whether it holds numbers from 0 to 1, not colours.
    bool isData() const { return holdsData; }
    void SetData(bool isData);

    const Image& image() const;
    /// The image, to change it: the next drawing uses the new one.
    Image& Edit();

    /// Makes the smaller copies that the card will want, unless this run draws nothing. Whoever makes a
    /// texture on another thread calls it there; else they hold up the frame in which the texture is first
    /// drawn.
    void Prepare() const;

private:
    friend class GpuTexture;

    void MakeMipmaps() const;

    mutable Image pixels;
    mutable std::function<Image()> make;  ///< none when that is done
    bool holdsData = false;
    mutable std::vector<Image> mipmaps;  ///< ever smaller; none once the card has them
    mutable GpuCopy gpu;
    mutable bool isSent = false;  ///< the card has these pixels
};

}  // namespace Engine
