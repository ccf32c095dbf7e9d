#include "game/showroom/BikePartIconRenderer.h"

#include "engine/core/SceneObject.h"
#include "game/graphics/BikeGraphicsComposer.h"

using namespace Engine;

Promise<IconStudio::Icon> BikePartIconRenderer::RenderIcon(BikePart part, Size size) {
    const auto pixels = static_cast<int>(size);
    const std::string name = part.id + part.baseDiffuseColor0.ToText() + part.baseDiffuseColor1.ToText() +
                             part.decalDiffuse0 + std::to_string(pixels);
    if (const auto icon = IconStudio::Find(name)) co_return icon;
    co_await IconStudio::Turn();
    SceneObject& set = IconStudio::Open("BikePartIconRenderer");
    co_await set.FindInChildren<BikeGraphicsComposer>()->Compose(std::move(part));
    co_return IconStudio::Film(set, name, pixels);
}
