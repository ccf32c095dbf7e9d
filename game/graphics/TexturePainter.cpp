#include "game/graphics/TexturePainter.h"

#include "engine/core/Background.h"
#include "engine/draw/MeshRenderer.h"
#include "game/graphics/StudioCamera.h"

using namespace Engine;

namespace {

constexpr float beforeAllOthers = -100;
constexpr size_t mostPixels = 512 * 512;  // to paint with in a frame; sending them to the card takes longest

/// A square for each patch; the whole texture reaches from -0.5 to 0.5.
std::shared_ptr<Mesh> MakeSquares(const std::vector<TexturePainter::Patch>& patches) {
    MeshData squares;
    squares.parts.clear();
    for (const TexturePainter::Patch& patch : patches) {
        const auto first = static_cast<uint32_t>(squares.positions.size());
        const Vector2 corner = Vector2(patch.place.x, patch.place.y) - 0.5f;
        for (const Vector2& at : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
            squares.positions.emplace_back(corner + at * patch.place.size(), 1);
            squares.uvs.push_back(at);
        }
        squares.parts.push_back({first, first + 1, first + 2, first + 2, first + 3, first});
    }
    return std::make_shared<Mesh>(std::move(squares));
}

size_t CountPixels(const Material& material) {
    size_t count = 0;
    for (const Shader::Property& property : material.shader().properties)
        if (const auto texture = material.TextureOf(property.name)) count += texture->image().data().size();
    return count;
}

/// Shows each of its patches to one picture alone.
class Easel : public MeshRenderer {
public:
    Ref<StudioCamera> eye;
    size_t ready = 0;  ///< so many patches can be painted

    void Collect(const Camera&, std::vector<DrawCall>& calls) override {
        for (; painted < ready; ++painted)
            calls.push_back({mesh.get(), painted, materials[painted].get(), object().transform.matrix()});
        eye->background = Camera::Background::None;  // the next picture adds to this one
    }

private:
    size_t painted = 0;
};

}  // namespace

void TexturePainter::SetTexture(Material& material, std::string_view property,
                                const std::shared_ptr<Texture>& texture) {
    if (texture) texture->hasMipmaps = false;
    material.SetTexture(property, texture);
}

Promise<std::shared_ptr<Texture>> TexturePainter::MakeCanvas(Component& listener, int size, bool isData) {
    return InBackground(listener, [size, isData] {
        const auto canvas = std::make_shared<Texture>(Image(size, size));
        canvas->SetData(isData);
        return canvas;
    });
}

Promise<> TexturePainter::Paint(Component& /*listener*/, std::vector<Patch> patches,
                                std::shared_ptr<Texture> canvas) {
    if (patches.empty()) co_return;
    const Ref<Easel> easel = SceneObject::Create("TexturePainter").Add<Easel>();
    easel->mesh = MakeSquares(patches);
    easel->castsShadow = false;
    for (const Patch& patch : patches) easel->materials.push_back(patch.material);
    easel->eye = StudioCamera::Film(easel->object(), std::move(canvas), 0.5f);
    easel->eye->hasPlainOpacity = true;
    easel->eye->depth = beforeAllOthers;
    easel->eye->isUnfinished = true;
    co_await NextFrame();  // making room on the card is work enough for one
    while (easel && easel->ready < patches.size()) {
        for (size_t pixels = 0; easel->ready < patches.size() && pixels < mostPixels; ++easel->ready)
            pixels += CountPixels(*patches[easel->ready].material);
        easel->eye->isUnfinished = easel->ready < patches.size();
        co_await NextFrame();
    }
}
