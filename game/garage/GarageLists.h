#pragma once

#include "game/garage/InventoryScroller.h"

/// The list of colours, which bike parts and garments share: all that the player has, and behind them the way
/// back to the thing's own.
namespace GarageLists {

/// `chosenId` is empty for the thing's own colour.
void ShowColors(InventoryScroller& list, std::string_view chosenId, const Engine::Colour& original);
/// The id of a colour in the list; empty for the way back.
std::string ColorAt(int index);

}  // namespace GarageLists
