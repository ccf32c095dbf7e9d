#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// A picture in memory: red, green, blue and opacity of each pixel, one byte each, colours as sRGB codes.
/// (0, 0) is the lower left pixel.
class Image {
public:
    using Pixel = std::array<uint8_t, 4>;

    /// As an asset it is something to compute with; materials draw with a Texture.
    static constexpr std::string_view assetFiles = "textures/*.png";
    static std::shared_ptr<Image> LoadAsset(const std::string& file);

    Image() = default;
    Image(int width, int height, const Pixel& colour = {0, 0, 0, 255});

    int width() const { return columns; }
    int height() const { return rows; }

    Pixel& At(int x, int y) { return pixels[Index(x, y)]; }
    const Pixel& At(int x, int y) const { return pixels[Index(x, y)]; }
    /// All pixels, row by row from the lowest.
    std::vector<Pixel>& data() { return pixels; }
    const std::vector<Pixel>& data() const { return pixels; }

    /// The same with half as many pixels each way. Colours mix as light does, unless they are numbers.
    Image Halved(bool isData) const;
    /// The same in any size, mixed in the same way. It looks good down to half as many pixels each way.
    Image Scaled(int width, int height, bool isData) const;

    /// Reads a PNG or JPEG file's content. Raises a FormatError when it is neither, is broken or is larger
    /// than 8192 pixels either way.
    static Image Decode(std::string_view file);
    std::string ToPng() const;
    /// Without opacity; quality runs from 1 to 100.
    std::string ToJpeg(int quality = 90) const;

private:
    size_t Index(int x, int y) const {
        return static_cast<size_t>(y) * static_cast<size_t>(columns) + static_cast<size_t>(x);
    }

    int columns = 0;
    int rows = 0;
    std::vector<Pixel> pixels;
};

}  // namespace Engine
