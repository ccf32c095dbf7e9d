/*
 * Shows the logo that belongs to a brand's name, or the given icon when there is no name or no
 * logo can be loaded.
 */
#include "game/garage/InventoryItem.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "game/economy/Item.h"

ENGINE_TYPE(InventoryItem)

void InventoryItem::SetBrand(std::string_view name, std::string_view icon) {
    const auto load = [](std::string_view path) {
        return path.empty() ? nullptr : Engine::Resources::Load<Engine::Texture>(path);
    };
    const auto logo = load(name.empty() ? "" : Item::SignOf(name));
    // With neither, the texture becomes null and the row shows no earlier brand.
    brand->texture = logo ? logo : load(icon);
    brand->colour = logo ? Engine::Colour::white : Engine::Brush::ink;
}
