/*
 * Gives the icon of a bike part from the store of IconStudio, or composes the part on a set and
 * films it. The steps are spread over frames by co_await, so a caller gets a promise.
 */
#include "game/showroom/BikePartIconRenderer.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Quaternion.h"
#include "game/graphics/BikeGraphicsComposer.h"

using namespace Engine;

Promise<IconStudio::Icon> BikePartIconRenderer::RenderIcon(BikePart part, Size size) {
    const auto pixels = static_cast<int>(size);
    // All that changes the look goes into the name, so a new colour or size gets its own picture.
    // It is built before the part is moved away below.
    const std::string name = part.id + part.surfaces[0].baseColor.ToText() +
                             part.surfaces[1].baseColor.ToText() + part.surfaces[0].decal +
                             std::to_string(pixels);
    if (const auto icon = IconStudio::Find(name)) co_return icon;
    // Comes after Find, so a picture that exists already uses up no turn.
    co_await IconStudio::Turn();
    SceneObject& set = IconStudio::Open("BikePartIconRenderer");
    // As long as the bike, they would be tiny from the side.
    if (part.type == BikePartType::Plastic)
        set.FindChild("Part")->transform.SetLocalRotation(AngleAxis(-12, {1, 0, 0}) *
                                                          AngleAxis(62, {0, 1, 0}));
    co_await set.FindInChildren<BikeGraphicsComposer>()->Compose(std::move(part));
    co_return IconStudio::Film(set, name, pixels);
}
