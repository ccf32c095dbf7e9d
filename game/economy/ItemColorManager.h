#pragma once

#include "game/economy/Catalogue.h"
#include "game/economy/DesignTable.h"
#include "game/economy/ItemColor.h"

/// All colours that there are.
namespace ItemColorManager {

Engine::Promise<> Load(Engine::Component& listener);

const Catalogue<ItemColor>& allColors();
/// None when there is no such colour.
const ItemColor* GetItemColor(std::string_view id);
Engine::Colour GetColor(std::string_view id, const Engine::Colour& defaultColor);

}  // namespace ItemColorManager
