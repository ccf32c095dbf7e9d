#pragma once

#include "engine/core/Promise.h"
#include "engine/draw/Texture.h"
#include "engine/math/Rect.h"

#include <functional>
#include <memory>
#include <vector>

/// Paints the textures of bikes and riders, on other threads.
namespace TexturePainter {

constexpr int displaySize = 1024, raceSize = 512;  ///< of the textures, in pixels

/// A part of the texture.
struct Patch {
    Engine::Rect place;                                         ///< in shares of the texture
    std::function<Engine::Image(int width, int height)> paint;  ///< may run on any thread
};

/// A square texture that is ready to be shown. A run that draws nothing does not wait for it: the texture is
/// painted when somebody looks at it after all.
Engine::Promise<std::shared_ptr<Engine::Texture>> Paint(Engine::Component& listener, int size,
                                                        std::vector<Patch> patches, bool isData = false);

/// A picture to paint with, in the size of a patch; a single colour in place of none.
class Layer {
public:
    Layer(const std::shared_ptr<Engine::Image>& picture, int width, int height, bool isData,
          const Engine::Image::Pixel& otherwise);

    const Engine::Image::Pixel& operator[](size_t pixel) const { return first[pixel * step]; }

private:
    std::shared_ptr<Engine::Image> image;
    const Engine::Image::Pixel* first;
    size_t step;
};

}  // namespace TexturePainter
