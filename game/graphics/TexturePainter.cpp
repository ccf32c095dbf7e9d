#include "game/graphics/TexturePainter.h"

#include "engine/core/Background.h"
#include "engine/draw/MeshRenderer.h"
#include "game/graphics/StudioCamera.h"

using namespace Engine;

namespace {

constexpr float beforeAllOthers = -100;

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

}  // namespace

void TexturePainter::SetTexture(Material& material, std::string_view property,
                                const std::shared_ptr<Texture>& texture) {
    if (texture) texture->hasMipmaps = false;
    material.SetTexture(property, texture);
}

Promise<std::shared_ptr<Texture>> TexturePainter::MakeCanvas(Component& listener, int size, bool isData) {
    return InBackground(listener, [size, isData] {
        const auto canvas = std::make_shared<Texture>(Image(size, size));
        canvas->isData = isData;
        return canvas;
    });
}

void TexturePainter::Paint(const std::vector<Patch>& patches, std::shared_ptr<Texture> canvas) {
    SceneObject& easel = SceneObject::Create("TexturePainter");
    auto& squares = easel.Add<MeshRenderer>();
    squares.mesh = MakeSquares(patches);
    for (const Patch& patch : patches) squares.materials.push_back(patch.material);

    StudioCamera& camera = StudioCamera::Film(easel, std::move(canvas), 0.5f);
    camera.hasPlainOpacity = true;
    camera.depth = beforeAllOthers;
}
