/*
 * Puts a brand's sign on an inventory item; with an empty name the picture's texture is cleared
 * instead.
 */
#include "game/menus/garage/InventoryItem.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"

ENGINE_TYPE(InventoryItem)

void InventoryItem::SetBrand(std::string_view name) {
    brand->texture = name.empty() ? nullptr : Engine::Resources::Load<Engine::Texture>(Thing::SignOf(name));
}
