/*
 * Puts a square texture together from patches, each painted at its size in pixels and copied into
 * place. The work is handed to the texture as a function, which a background job runs through
 * Prepare. Layer gives the painters one way to read a picture or a plain colour.
 */
#include "game/graphics/TexturePainter.h"

#include "engine/core/Background.h"

#include <algorithm>
#include <cmath>

using namespace Engine;

namespace {

Image PaintAll(const std::vector<TexturePainter::Patch>& patches, int size) {
    const auto pixels = [size](float share) {
        return static_cast<int>(std::lround(share * static_cast<float>(size)));
    };
    Image all(size, size, {0, 0, 0, 0});
    for (const auto& [place, paint] : patches) {
        // Rows are copied without clipping, so a patch must lie inside the texture; at size 512 a
        // share of 0.25 is 128 pixels. Later patches cover earlier ones.
        const Image painted = paint(pixels(place.width), pixels(place.height));
        for (int y = 0; y < painted.height(); ++y)
            std::copy_n(&painted.At(0, y), painted.width(), &all.At(pixels(place.x), pixels(place.y) + y));
    }
    return all;
}

}  // namespace

Promise<std::shared_ptr<Texture>> TexturePainter::Paint(Component& listener, int size,
                                                        std::vector<Patch> patches, bool isData) {
    const auto texture =
        std::make_shared<Texture>([size, patches = std::move(patches)] { return PaintAll(patches, size); });
    texture->SetData(isData);
    return InBackground(listener, [texture] {
        texture->Prepare();
        return texture;
    });
}

TexturePainter::Layer::Layer(const std::shared_ptr<Image>& picture, int width, int height, bool isData,
                             const Image::Pixel& otherwise)
    : image(picture), step(picture ? 1 : 0) {
    if (!image)
        image = std::make_shared<Image>(1, 1, otherwise);
    else if (image->width() != width || image->height() != height)
        image = std::make_shared<Image>(image->Scaled(width, height, isData));
    // Taken last, since the image may just have been replaced. For a single colour the step is 0,
    // so each index reads the same pixel.
    first = image->data().data();
}
